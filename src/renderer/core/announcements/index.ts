export {
  getFeatureAnnouncementSeenAt,
  hasSeenFeatureAnnouncement,
  markFeatureAnnouncementSeen,
} from './featureAnnouncementMarks';
export { type ChangelogItem, type FeatureAnnouncement, featureContentService } from './featureContentService';
