export { endLostWork } from './calls/CallJournal';
export { TRIAL_NUMBERS } from './calls/numbers';
export type { PlayedLeg } from './calls/PlayedLeg';
export { ClassicPbx } from './classic/ClassicPbx';

export { ZelPbx } from './zel/ZelPbx';
