export interface TransferRollout {
  accountId: string;
  isTestAccount: boolean;
  /** Percentages of the accounts. */
  newZelTransfer: number;
  newZelTransferConciergeOnly: number;
}

export interface TransferCapabilities {
  /** Show every party of a transfer, as the PBX reports them. */
  enableMultipleParticipants: boolean;
  /** Tell the one who is called who hands the call over. */
  enableTargetMetadata: boolean;
}

/** The last digit of the account's id decides: 30 percent are the accounts that end in 0, 1 or 2. */
function isInRollout(accountId: string, percentage: number): boolean {
  const isPercentage = percentage >= 0 && percentage <= 100;
  const lastCharacter = accountId.slice(-1);
  return isPercentage && /\d/.test(lastCharacter) && Number(lastCharacter) < Math.floor(percentage / 10);
}

export function resolveTransferCapabilities(rollout: TransferRollout): TransferCapabilities {
  const { accountId, isTestAccount, newZelTransfer, newZelTransferConciergeOnly } = rollout;
  const enableTargetMetadata = isTestAccount || isInRollout(accountId, newZelTransfer);
  return {
    enableMultipleParticipants: enableTargetMetadata || isInRollout(accountId, newZelTransferConciergeOnly),
    enableTargetMetadata,
  };
}
