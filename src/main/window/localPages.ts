/*
 * Gives the shell's own pages their addresses: one HTML file, told apart by its query.
 */
import { join } from 'node:path';
import { getInterfaceLanguage } from '@/i18n';
import { PROJECT } from '../environment';

/** No server answers this name; the host does. */
export const LOCAL_PAGES = {
  address: 'https://parlona.invalid/pages.html',
  folder: join(PROJECT, 'dist-pages'),
};

/**
 * URLSearchParams escapes the address, so a "?" or "&" in it does no harm.
 */
export const localPageAddress = (page: 'about' | 'crash' | 'offline' | 'popout', address = '') =>
  `${LOCAL_PAGES.address}?${new URLSearchParams({ page, language: getInterfaceLanguage(), address })}`;
