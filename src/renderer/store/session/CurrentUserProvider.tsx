import { type ReactNode, useMemo } from 'react';
import { setContactNameFormat } from '@/renderer/core/crm/contactNames';
import type { PlanDocument, UserDocument } from '@/renderer/data';
import { useAppSelector } from '..';
import { type CurrentUser, CurrentUserContext } from './CurrentUserContext';
import { resolveNumberRegion, resolveUserLanguage } from './locale';

type CurrentUserProviderProps = {
  user: UserDocument & { id: string };
  plans: PlanDocument[];
  children: ReactNode;
};

/** Shows nothing until the user's plan is known. */
export function CurrentUserProvider({ user, plans, children }: CurrentUserProviderProps) {
  const accountDomain = useAppSelector(({ account }) => account.account?.domain);
  const locale = useMemo(() => resolveUserLanguage(user.locale), [user.locale]);
  const currentUser = useMemo<CurrentUser>(
    () => ({
      ...user,
      getPlan: () => {
        const plan = plans.find(({ id }) => id === user.plan);
        if (!plan) throw new Error(`Plan ${user.plan} not found`);
        return plan;
      },
      getLocale: () => locale,
      getPhoneNumberRegion: () => resolveNumberRegion(accountDomain, user.locale),
    }),
    [user, plans, locale, accountDomain],
  );
  // Plain functions make the names all over the app, so they learn the user's choice before any child renders.
  setContactNameFormat(user.contactNameFormat);

  if (!plans.some(({ id }) => id === user.plan)) return null;
  return <CurrentUserContext value={currentUser}>{children}</CurrentUserContext>;
}
