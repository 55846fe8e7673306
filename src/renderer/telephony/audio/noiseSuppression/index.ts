export {
  createNoiseSuppression,
  type NoiseSuppression,
  swapNoiseSuppressionSource,
} from './createNoiseSuppression';
