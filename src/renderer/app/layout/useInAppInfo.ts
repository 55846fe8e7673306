/*
 * Subscribes to the service's notices and picks at most one to show. The hook keeps the list in
 * state and passes it with the audience, platform, version and time to chooseInAppInfo, which
 * works on its arguments alone. Where nothing matches, the result is undefined.
 */
import { useEffect, useState } from 'react';
import { PlatformBridge } from '@/renderer/core/platform';
import type { InAppInfoDocument } from '@/renderer/data';
import { subscribeToInAppInfos } from '@/renderer/store';

export type InAppInfoAudience = {
  isTestAccount: boolean;
  product?: string;
  /** Names of the connected CRMs. */
  crms: string[];
  /** Registrars of the user's phones. */
  registrars: string[];
};

/** The service's most important notice for this user. */
export function useInAppInfo(audience: InAppInfoAudience): InAppInfoDocument | undefined {
  const [infos, setInfos] = useState<InAppInfoDocument[]>([]);
  useEffect(() => subscribeToInAppInfos(setInfos), []);
  // The time is read at render, so a notice that expires meanwhile drops out with the next render.
  const place = { os: PlatformBridge.os(), version: PlatformBridge.version(), now: Date.now() };
  return chooseInAppInfo(infos, audience, place);
}

export function chooseInAppInfo(
  infos: readonly InAppInfoDocument[],
  audience: InAppInfoAudience,
  { os, version, now }: { os: string; version: string; now: number },
): InAppInfoDocument | undefined {
  // An absent or empty list means everybody; otherwise one common entry is enough. ['a', 'b']
  // matches own ['b'], but not an empty own list.
  const isMeant = (wanted: string[] | undefined, own: string[]) =>
    !wanted?.length || wanted.some((each) => own.includes(each));
  // The filter makes a new array, so sorting leaves the list in state untouched. Equal priorities
  // keep their order, and a missing one counts as 0.
  return infos
    .filter(
      (info) =>
        info.enabled &&
        info.expires > now &&
        (!info.testAccountOnly || audience.isTestAccount) &&
        (!info.fromVersion || compareVersions(version, info.fromVersion) >= 0) &&
        (!info.toVersion || compareVersions(version, info.toVersion) <= 0) &&
        isMeant(info.os, [os]) &&
        isMeant(info.product, audience.product ? [audience.product] : []) &&
        isMeant(info.crm, audience.crms) &&
        isMeant(info.registrars, audience.registrars),
    )
    .sort((a, b) => (b.priority ?? 0) - (a.priority ?? 0))[0];
}

/**
 * Runs of digits compare as numbers: '1.10.0' comes after '1.9.0', which plain text order would
 * turn round.
 */
const compareVersions = (a: string, b: string) => a.localeCompare(b, 'en', { numeric: true });
