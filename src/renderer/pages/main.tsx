import '@/renderer/ui/global.css';
import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { getInterfaceLanguage, setLanguageSource } from '@/i18n';
import { AboutPage } from './AboutPage';
import { PopoutCallPage } from './PopoutCallPage';
import { CrashPage, OfflinePage } from './TroublePages';

// These pages have an origin of their own, so the shell says in the address what they have to know.
const query = new URLSearchParams(location.search);
const address = query.get('address') ?? '';
setLanguageSource(() => query.get('language') ?? undefined);
document.documentElement.lang = getInterfaceLanguage().toLowerCase();

const pages: Record<string, ReactNode> = {
  about: <AboutPage address={address} />,
  crash: <CrashPage address={address} />,
  offline: <OfflinePage address={address} />,
  popout: <PopoutCallPage />,
};
createRoot(document.getElementById('root')!).render(pages[query.get('page') ?? '']);
