export {
  getFeatureAnnouncementSeenAt,
  hasSeenFeatureAnnouncement,
  markFeatureAnnouncementSeen,
} from './featureAnnouncementMarks';
export { type FeatureAnnouncement, featureContentService } from './featureContentService';
export type { RichTextNode } from './richText';
