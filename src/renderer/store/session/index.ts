export { type CurrentUser, CurrentUserContext, useCurrentUser } from './CurrentUserContext';
export { CurrentUserProvider } from './CurrentUserProvider';
export {
  resolveSystemLocale,
  resolveUserLanguage,
} from './locale';
export { type GuardedNavigate, useGuardedNavigate } from './useGuardedNavigate';
export { useShortcutCombination } from './useShortcutCombination';
