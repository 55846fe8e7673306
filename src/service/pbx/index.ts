export { TRIAL_NUMBERS } from './calls/numbers';
export type { PlayedLeg } from './calls/PlayedLeg';
export { ClassicPbx, type IncomingDesktopCall } from './classic/ClassicPbx';
export type { Disturbance } from './Steering';
export type { SipCredentials } from './zel/credentials';
export { type IncomingCall, ZelPbx } from './zel/ZelPbx';
