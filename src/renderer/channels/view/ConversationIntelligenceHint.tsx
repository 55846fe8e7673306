import { useEffect, useState } from 'react';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import { hasCallwiseVariables } from '@/renderer/core/api/channelsApi';
import styles from './ChannelHeader.module.css';

/** Tells the members when the channel's calls are analysed. */
export function ConversationIntelligenceHint({ channelId }: { channelId: string }) {
  return (
    useConversationIntelligenceActive(channelId) && (
      <p className={styles.hint} data-cy="ci-transparency-hint">
        <SolidIcons.AiSparks size={16} />
        {t(k.channelHeader_ciTransparency_hint)}
      </p>
    )
  );
}

/** An admin switches it in the web app, so it is asked again whenever the window gets the focus. */
function useConversationIntelligenceActive(channelId: string): boolean {
  const [activeId, setActiveId] = useState<string>();
  useEffect(() => {
    let isCurrent = true;
    const check = async () => {
      const isActive = await hasCallwiseVariables(channelId).catch(() => false);
      if (isCurrent) setActiveId(isActive ? channelId : undefined);
    };
    void check();
    window.addEventListener('focus', check);
    return () => {
      isCurrent = false;
      window.removeEventListener('focus', check);
    };
  }, [channelId]);
  return activeId === channelId;
}
