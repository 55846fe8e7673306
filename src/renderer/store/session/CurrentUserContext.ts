import { createContext, useContext } from 'react';
import type { PlanDocument, UserDocument } from '@/renderer/data';
import { defaultPlanFixture } from './defaultPlanFixture';

/** The signed-in user as every screen reads them: their document and what follows from plan, account and settings. */
export type CurrentUser = UserDocument & {
  id: string;
  getPlan: () => PlanDocument;
  /** A locale such as en-GB, with the language of the interface. */
  getLocale: () => string;
  /** The region of numbers without a country code, such as DE. */
  getPhoneNumberRegion: () => string;
};

const placeholder = { getPlan: () => defaultPlanFixture } as CurrentUser;

export const CurrentUserContext = createContext<CurrentUser>(placeholder);

export function useCurrentUser(): CurrentUser {
  const user = useContext(CurrentUserContext);
  if (user === placeholder) {
    throw new Error('useCurrentUser has to be used within <CurrentUserContext.Provider>');
  }
  return user;
}
