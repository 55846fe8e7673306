/*
 * Shares whether the network is online; without a provider, readers get `navigator.onLine` as it
 * was when the module loaded.
 */
import { createContext, useContext } from 'react';

export type NetworkStatus = { isNetworkOnline: boolean };

export const NetworkStatusContext = createContext<NetworkStatus>({ isNetworkOnline: navigator.onLine });

export const useNetworkStatus = (): NetworkStatus => useContext(NetworkStatusContext);
