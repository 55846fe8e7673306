/*
 * Fills the three view registries with loader functions, keyed by the name under which a view is
 * opened. A loader imports its module and returns the one component that the registry should
 * render. Nothing is imported at registration, so this must run before the first view is opened,
 * but costs little at the start. A static import of one of these screens elsewhere in the start
 * code would undo that split.
 */
import { dialogViews, embeddedViews, slideOverViews } from '@/renderer/ui';

/** Which screen shows each dialog, slide-over and embedded view. Each is loaded when it is first opened. */
export function registerViews(): void {
  // The keys are the types given to showDialog: useSettingsShortcut opens 'settings' and
  // useClick2Dial opens 'omnibar'. Renaming a key means changing its callers too.
  dialogViews.register({
    omnibar: async () => (await import('@/renderer/calling/omnibar/OmnibarDialog')).OmnibarDialog,
    'add-to-contact': async () =>
      (await import('@/renderer/contacts/dialogs/AddToContactDialog')).AddToContactDialog,
    settings: async () => (await import('@/renderer/settings/dialog/SettingsDialog')).SettingsDialog,
    favorites: async () => (await import('@/renderer/contacts/dialogs/FavoritesDialog')).FavoritesDialog,
    'call-log-config': async () =>
      (await import('@/renderer/integrations/wizard/CallLogConfigDialog')).CallLogConfigDialog,
    // The key and the component's name differ here, so a search for one won't find the other.
    intro: async () =>
      (await import('@/renderer/settings/announcements/FeatureAnnouncementDialog')).FeatureAnnouncementDialog,
    'zelpbx-migration-completed': async () =>
      (await import('@/renderer/settings/announcements/MigrationCompletedDialog')).MigrationCompletedDialog,
  });
  // A loader's promise rejects when its import fails, for example offline, so handling that is up
  // to the caller of the loader.
  slideOverViews.register({
    assistantResultDetails: async () =>
      (await import('@/renderer/ai/agents/detail/AssistantResultDetails')).AssistantResultDetails,
    callLogging: async () =>
      (await import('@/renderer/integrations/callLogging/CallLoggingSlideOver')).CallLoggingSlideOver,
    channelSettings: async () =>
      (await import('@/renderer/channels/settings/ChannelSettingsSlideOver')).ChannelSettingsSlideOver,
    // Details, creating and editing are separate imports, so opening a contact's details doesn't
    // by itself ask for the forms.
    contactDetail: async () => (await import('@/renderer/contacts/detail/ContactDetail')).ContactDetail,
    contactCreate: async () => (await import('@/renderer/contacts/form/ContactCreate')).ContactCreate,
    contactEdit: async () => (await import('@/renderer/contacts/form/ContactEdit')).ContactEdit,
    inboxEventDetail: async () => (await import('@/renderer/inbox/detail/InboxEventDetail')).InboxEventDetail,
    smartAnswers: async () =>
      (await import('@/renderer/inbox/smartAnswers/SmartAnswersSlideover')).SmartAnswersSlideover,
    smallTalkList: async () =>
      (await import('@/renderer/inbox/smallTalk/SmallTalkSlideover')).SmallTalkSlideover,
  });
  // This is a different component from the smallTalkList slide-over, though both come from the
  // same folder.
  embeddedViews.register({
    contactSmallTalk: async () =>
      (await import('@/renderer/inbox/smallTalk/ContactSmallTalk')).ContactSmallTalk,
  });
}
