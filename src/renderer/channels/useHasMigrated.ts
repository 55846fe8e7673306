import { useZelPbxAccountMigrationStatus } from '@/renderer/store';

/** Accounts that have moved to the zel PBX get hints on what is new there. */
export const useHasMigrated = (): boolean =>
  useZelPbxAccountMigrationStatus().parlonaAccountMigrationStatus === 'COMPLETED';
