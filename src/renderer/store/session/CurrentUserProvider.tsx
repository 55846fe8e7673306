/*
 * Builds the `CurrentUser` that `useCurrentUser` hands out, from the loaded user and plan and the
 * account's domain in the store. The object is memoized, so its consumers re-render only when one
 * of these changes.
 */
import { type ReactNode, useMemo } from 'react';
import { setContactNameFormat } from '@/renderer/core/crm/contactNames';
import type { PlanDocument, UserDocument } from '@/renderer/data';
import { useAppSelector } from '..';
import { type CurrentUser, CurrentUserContext } from './CurrentUserContext';
import { resolveNumberRegion, resolveUserLanguage } from './locale';

type CurrentUserProviderProps = {
  user: UserDocument & { id: string };
  plan: PlanDocument;
  children: ReactNode;
};

export function CurrentUserProvider({ user, plan, children }: CurrentUserProviderProps) {
  const accountDomain = useAppSelector(({ account }) => account.account?.domain);
  // Resolving also writes a log line, which the memo keeps from repeating at every render.
  const locale = useMemo(() => resolveUserLanguage(user.locale), [user.locale]);
  const currentUser = useMemo<CurrentUser>(
    () => ({
      ...user,
      getPlan: () => plan,
      getLocale: () => locale,
      // The account's domain outranks the user's locale: a .co.uk domain gives GB even with de-DE.
      getPhoneNumberRegion: () => resolveNumberRegion(accountDomain, user.locale),
    }),
    [user, plan, locale, accountDomain],
  );
  // Plain functions make the names all over the app, so they learn the user's choice before any child renders.
  setContactNameFormat(user.contactNameFormat);

  return <CurrentUserContext value={currentUser}>{children}</CurrentUserContext>;
}
