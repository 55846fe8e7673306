export {
  ContactsEmptyIllustration,
  InboxAllIllustration,
  InboxUnresolvedIllustration,
  PhonesEmptyIllustration,
  ThreadEmptyIllustration,
} from './emptyIllustrations';
export { FavoritesIllustration } from './FavoritesIllustration';
