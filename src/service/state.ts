import { randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { exportJWK, generateKeyPair } from 'jose';
import type { JWK } from 'oidc-provider';
import type { StoredDocument } from './documents/queries';
import type { SavedSignIns } from './login/signInStore';

export interface Secrets {
  tokens: string;
  cookies: string;
  keys: JWK[];
}
export interface SavedState {
  secrets?: Secrets;
  signIns?: SavedSignIns;
  endedSignIns?: string[];
  documents?: StoredDocument[];
}

async function createSecrets(): Promise<Secrets> {
  const { privateKey } = await generateKeyPair('ES256', { extractable: true });
  const key = { ...(await exportJWK(privateKey)), use: 'sig', alg: 'ES256' } as JWK;
  return { tokens: randomBytes(32).toString('hex'), cookies: randomBytes(32).toString('hex'), keys: [key] };
}

/** One file in the folder; without a folder nothing outlives the service. */
export class State {
  private readonly file?: string;
  private text = '';

  constructor(folder?: string) {
    if (!folder) return;
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    this.file = join(folder, 'service.json');
  }

  /** Without documents when they weren't kept. */
  async read(): Promise<SavedState & { secrets: Secrets }> {
    let saved: SavedState = {};
    try {
      if (this.file) saved = JSON.parse(readFileSync(this.file, 'utf8'));
    } catch {
      // Nothing kept yet, or not readable: a fresh start is better than none.
    }
    return { ...saved, secrets: saved.secrets ?? (await createSecrets()) };
  }

  /** Written beside and moved over, so that a sudden end never leaves half a file. */
  write(state: SavedState) {
    const text = JSON.stringify(state);
    if (!this.file || text === this.text) return;
    this.text = text;
    writeFileSync(`${this.file}.new`, text, { mode: 0o600 });
    renameSync(`${this.file}.new`, this.file);
  }
}
