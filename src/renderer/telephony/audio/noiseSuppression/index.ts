export {
  createNoiseSuppression,
  swapNoiseSuppressionSource,
} from './createNoiseSuppression';
