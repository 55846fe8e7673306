import type { RootState } from '@/renderer/store';

/** An account on its way to the zel PBX keeps the server-side engine until the move is complete. */
export function getCallEngineKind({
  accountFeatureFlags,
  zelPbxAccountMigrationStatus: { parlonaAccountMigrationStatus: status },
}: Pick<RootState, 'accountFeatureFlags' | 'zelPbxAccountMigrationStatus'>): 'classic' | 'zel' {
  return accountFeatureFlags.hasZelPbx && (!status || status === 'COMPLETED') ? 'zel' : 'classic';
}
