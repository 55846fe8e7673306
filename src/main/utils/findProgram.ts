import { accessSync, constants } from 'node:fs';
import { delimiter, resolve } from 'node:path';

/** By its name on the PATH, or by its whole path. */
export const findProgram = (name: string): string | undefined =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder) => resolve(folder, name))
    .find(isProgram);

function isProgram(path: string) {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
