import type { ReactNode } from 'react';
import { useAccountFeatureFlags } from '@/renderer/store';

type FeatureFlagGateProps = {
  flag: keyof ReturnType<typeof useAccountFeatureFlags>;
  children: ReactNode;
  /** Shown in place of the children while the account has the flag; null shows nothing. */
  activeFlagChildren?: ReactNode;
};

export function FeatureFlagGate({ flag, children, activeFlagChildren = children }: FeatureFlagGateProps) {
  return useAccountFeatureFlags()[flag] ? activeFlagChildren : children;
}
