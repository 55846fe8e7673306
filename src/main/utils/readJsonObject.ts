import { readFileSync } from 'node:fs';

/** A file that is missing or damaged counts as empty. */
export function readJsonObject(file: string): Record<string, unknown> {
  try {
    const content = JSON.parse(readFileSync(file, 'utf8'));
    return content?.constructor === Object ? content : {};
  } catch {
    return {};
  }
}
