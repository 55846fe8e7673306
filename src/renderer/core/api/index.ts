export { deleteAiWebhookUrl, getAiWebhookUrl, setAiWebhookUrl } from './aiWebhookApi';
export { assistantFeedbackApi } from './assistantFeedbackApi';
export { type BlocklistEntry, blocklistApi } from './blocklistApi';
export { feedbackApi } from './feedbackApi';
export { fetchAppExtension } from './fetchAppExtension';
export { fetchNumberAliases } from './fetchNumberAliases';
export { fetchUserDevices } from './fetchUserDevices';
export { inboxEventsApi } from './inboxEventsApi';
export { phoneConnectionApi } from './phoneConnectionApi';
export { FOLLOW_UP_EXTENSION_SECONDS, presenceApi } from './presenceApi';
export { privateNumbersApi } from './privateNumbersApi';
export {
  deleteChannelRecordingFile,
  downloadChannelRecording,
  recordingsApi,
} from './recordingsApi';
export { smartAnswersApi } from './smartAnswersApi';
export {
  generateSmartAnswersSet,
  postSmartAnswersInterview,
  type SmartAnswersInterviewStep,
} from './smartAnswersInterviewApi';
export { teamsPresenceApi } from './teamsPresenceApi';
export { uploadProfilePicture, uploadUserLogFile } from './uploads';
export { getUnsentLanguage, getUserLanguage, setUserLanguage } from './userLanguageApi';
