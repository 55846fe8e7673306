/*
 * Holds the catalogue of analytics events as types only, so nothing of it exists at run time. One
 * map ties each event name to its properties, and `AnalyticsEvent` is derived from that map as the
 * union which `amplitudeTrack` accepts. A new event therefore needs just an entry in the map, and
 * a misspelt name or a wrong property fails to compile at the place that reports it.
 */
import type { CallEngineId, CallEngineKind } from '../calls/CallInfo';

/**
 * Shared by events about one particular call. The engine must be a known `CallEngineId`, whereas
 * the rating event takes a plain string or null.
 */
type CallProperties = { call_id: string; call_engine: CallEngineId };
type CallLogProperties = { call_id: string; in_call: boolean };

/** Every event that the app reports, by name, with its properties: `undefined` where it has none. */
export type AnalyticsEvents = {
  // Calls
  'Call Button Clicked': {
    button: string;
    /**
     * The engine's kind, not its id as in `CallProperties`; this event carries no call id either.
     */
    call_engine: CallEngineKind;
    trigger: 'click' | 'keyboard_shortcut';
  };
  'Call Rating Submitted': {
    call_rating_value: 'good' | 'bad';
    /**
     * Must be present with either rating, while the text below it may be left out.
     */
    call_rating_reason: string;
    call_rating_reason_text?: string;
    /**
     * Null is accepted for a rating that can't be tied to a call, but the key itself must be
     * there.
     */
    call_id: string | null;
    /** In seconds. */
    call_duration: number;
    call_engine: string | null;
    /**
     * Without a question mark the key has to be written out even when its value is undefined, so a
     * caller can't forget it unnoticed.
     */
    call_direction: string | undefined;
  };
  'Incoming Call Accepted': CallProperties;
  'Incoming Call Rejected': CallProperties;
  'Omnibar Channel Changed': undefined;
  'Omnibar Closed': {
    /**
     * Includes closing without a direct request to close, as when a call starts.
     */
    closed_by: 'KEYBOARD_SHORTCUT' | 'CLOSE_BUTTON' | 'ESCAPE_SHORTCUT' | 'BACKGROUND' | 'CALL_STARTED';
  };
  'Omnibar Detail Opened': { field_type: 'number' | 'contact' };
  'Omnibar Search Performed': { total_results: number; query_length: number };
  'Omnibar Search Result Clicked': { search_version: string; ranking: number; highlight_paths: string[] };
  'Omnibar Similar Results Clicked': undefined;
  'Outgoing Call Initiated': CallProperties & {
    /**
     * Must be passed even if undefined, unlike the three optional properties after it, which a
     * caller may omit.
     */
    call_starting_point: string | undefined;
    call_trigger?: string;
    contact_id?: string;
    is_favorite?: boolean;
  };

  // UI
  'Changelog Opened': undefined;
  'Sidebar Collapsed': undefined;
  'Sidebar Expanded': undefined;

  // Contacts
  'Contact Created': { contact_integration_name: string; call_id?: string };
  'Contact Creation Started': { contact_creation_starting_point: string; call_id?: string };
  'Favorite Toggled': { favorites_starting_point: string; is_favorite: boolean };
  'Inbox Tab Contact Clicked': { tab: string; contact_id?: string };
  'Integration Contact Resolved': { call_id: string; contact_integration_name: string };

  // Channels
  'Avatar Menu Feature Request Button Clicked': undefined;
  'Avatar Menu Help Center Button Clicked': undefined;
  'Avatar Menu Webphone Button Clicked': undefined;
  'Channel Dialin Toggled': { dialed_in: boolean; channel_id: string; channel_type: string | undefined };
  'Contact Center Member Filter Changed': { contact_center_member_filter: string[] };
  'Contact Center Used': { channel_id: string; action: 'tab_clicked' | 'member_filter_changed' };
  'Contact Center View Opened': { channel_id: string };
  'Custom User Status Cleared': undefined;
  'Custom User Status Set': undefined;
  'Inbox Tab Clicked': { tab: string };
  'Join Test Pool Button Clicked': undefined;

  // Inbox
  'Inbox All Events Resolved': { channel_type: 'private' | 'shared' };
  'Push To CRM Button Clicked': { call_id: string; in_call: boolean; push_type: string };

  // Event detail
  'AI Feature Result Deleted': {
    call_id: string;
    /**
     * A closed list: deleting the result of a further feature can't be reported until its name is
     * added here.
     */
    ai_feature: 'call_headline' | 'summary' | 'todos' | 'transcription';
  };
  'AI Feature State Changed': { feature_name: string; enabled: boolean };
  'App Upgrade Started': {
    /**
     * Names the place in the app where the upgrade began. Another place needs a value of its own
     * here before it can report the event.
     */
    app_upgrade_source:
      | 'desktop.inbox_event_detail'
      | 'desktop.settings_ai_features'
      | 'desktop.settings_integrations'
      | 'desktop.settings_profile';
  };
  'Content Manually Copied': {
    copy_button_location: 'inbox_event' | 'inbox_event_detail';
    copy_content_type: 'summary' | 'todos' | 'transcription';
    /**
     * The single value makes the clipboard explicit in the data; the event for copied Smart
     * Answers also knows a note as destination.
     */
    copy_destination: 'clipboard';
    copy_scope: 'single' | 'all';
    copy_trigger: 'button' | 'context_menu' | 'menu_item';
  };
  'Smart Answers Call Detail Results Viewed': { call_id: string };
  'Smart Answers No Config Prompt Clicked': undefined;
  'Smart Answers Results Copied': { copy_type: 'all' | 'single'; copy_destination: 'clipboard' | 'note' };
  'Smart Answers Results Regenerated': { call_id: string | null };
  'Smart Answers Set Auto Copy State Changed': { set_id: string; enabled: boolean };
  'Smart Answers Set Creation Completed': { set_id: string; question_count: number };
  'Smart Answers Set Creation Started': { set_id: string };
  'Smart Answers Set Deleted': { set_id: string };
  'Smart Answers Set Reassigned': { call_id: string | null };
  'Smart Answers Set Updated': { set_id: string; question_count: number };
  'SmartAnswers Delete All': undefined;
  'SmartAnswers Wizard Dialog Closed': { cancel_reason: 'close' | 'manual' };
  'SmartAnswers Wizard Set Generated': undefined;
  'SmartAnswers Wizard Step Completed': { current_step: number };

  // Call logging
  'AI Summary Edited': { call_id: string };
  'Call Log Draft Saved': CallLogProperties & {
    /**
     * Tells apart the places from which a draft can be saved, the automatic draft among them.
     */
    call_log_draft_saved_button_location: 'dialog' | 'slide-over' | 'auto-call-log-draft';
    /**
     * This and the two figures below accept null but can't be left out, so a caller has to say
     * expressly that there is no number. Zero remains a real count.
     */
    crm_entities_count: number | null;
    summary_character_changed: number | null;
    summary_levenshtein_distance: number | null;
  };
  'Call Log Timer Settings Button Pressed': {
    call_log_timer_set_to: number;
    call_duration: number;
    call_id: string;
    /**
     * Only outgoing calls fit this event; reporting it for another direction doesn't compile.
     */
    call_direction: 'outgoing';
  };
  'Call Rating Dialog Viewed': CallProperties & { call_duration: number; call_direction: string };
  'Close Call Logging Button Clicked': CallLogProperties;
  'Close Call Logging Dialog Canceled': CallLogProperties;
  'CRM Entity Selection Changed': { call_id: string; crm_entity_type: string; selected: boolean };
  'CRM Entity Selection Dialog Closed': CallLogProperties;
  'CRM Entity Selection Dialog Opened': CallLogProperties;

  // Integrations
  'External Link Clicked': { type: 'integrations_faq'; target_url: string };
  'Integration Connect Button Clicked': {
    integration_name: string;
    /**
     * One value for now, the same as in the disconnect event, so connecting and disconnecting can
     * be matched by origin.
     */
    action_origin: 'user_integrations';
    /**
     * Left out for integrations where no region applies.
     */
    region?: string;
  };
  'Integration Disconnect Button Clicked': { integration_name: string; action_origin: 'user_integrations' };
  'Last Default Entity Deselected': { contact_integration_name: string };
  'Reviewed Call Log Settings Dialog': {
    crm_entity_types: string[];
    call_log_ai_summary_autopush_enabled: boolean;
    contact_integration_name: string;
  };
  'Teams Scope Reconnect Banner CTA Clicked': undefined;
  'Teams Scope Reconnect Banner Shown': undefined;
  'Teams Scope Reconnect Detail CTA Clicked': undefined;

  // Settings
  'App Setup Step Skipped': undefined;
  'Contact Name Format Changed': { contact_name_format: string };
  'Ringtone Mute Toggled': { muted: boolean };
  'Sort Contacts By Changed': { sort_contacts_by: string };
};

/**
 * Taken from the map's keys, so there is no second list of names to keep in step.
 */
type AnalyticsEventName = keyof AnalyticsEvents;

/** One event as it is reported: its name decides which properties it needs. */
export type AnalyticsEvent = {
  /**
   * Builds one object type per name, then indexes the result with all names to get their union.
   * 'Changelog Opened' maps to `undefined`, so `{ name: 'Changelog Opened' }` is complete; 'Inbox
   * Tab Clicked' maps to an object, so leaving out `properties` is an error. An entry whose
   * properties are all optional would still need an object, if only an empty one.
   */
  [Name in AnalyticsEventName]: undefined extends AnalyticsEvents[Name]
    ? { name: Name; properties?: AnalyticsEvents[Name] }
    : { name: Name; properties: AnalyticsEvents[Name] };
}[AnalyticsEventName];
