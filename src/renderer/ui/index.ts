export * from './controls';
export * from './surfaces';
