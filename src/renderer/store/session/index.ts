export { askBeforeSignOut } from './askBeforeSignOut';
export { type CurrentUser, CurrentUserContext, useCurrentUser } from './CurrentUserContext';
export { CurrentUserProvider } from './CurrentUserProvider';
export {
  resolveSystemLocale,
  resolveUserLanguage,
} from './locale';
export { readStartCache, writeStartCache } from './startCache';
export { type GuardedNavigate, useGuardedNavigate } from './useGuardedNavigate';
export { useShortcutCombination } from './useShortcutCombination';
