export { formatInboxDateLabel } from './formatInboxDateLabel';
