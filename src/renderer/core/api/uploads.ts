import { getCurrentUid } from '../auth';
import { uploadFile } from '../cloud';
import { appLogger } from '../logging';
import { sha256 } from '../sha256';

/** Gives the picture's address, nothing when nobody is signed in, or the error when the upload failed. */
export async function uploadProfilePicture(
  { file }: { file: File },
  folder: string,
): Promise<string | Error | undefined> {
  const uid = getCurrentUid();
  if (!uid) return undefined;
  try {
    // Pictures of one report arrive within the same millisecond.
    const name = `${await sha256(uid)}-${Date.now()}-${crypto.randomUUID().slice(0, 8)}`;
    return await uploadFile(`${folder}/${uid}/${name}`, file);
  } catch (error) {
    appLogger.error('Could not upload the picture', error);
    return error instanceof Error ? error : new Error(String(error));
  }
}

export const uploadUserLogFile = (file: File, userId: string): Promise<string> =>
  uploadFile(`user-logs/desktop/${userId}/${file.name}-${Date.now()}`, file);
