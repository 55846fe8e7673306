import { createContext, useContext } from 'react';
import { defaultMultiCallSnapshot } from './MultiCallSnapshot';

export const MultiCallContext = createContext(defaultMultiCallSnapshot);

export const useMultiCall = () => useContext(MultiCallContext);
