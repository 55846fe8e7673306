import { useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import type { IntegrationEntityState } from '@/renderer/data';
import { Spinner, useTimeout } from '@/renderer/ui';
import styles from './ThreadEventFrame.module.css';

type Entities = readonly { id: string; state?: IntegrationEntityState }[];

type CrmEntityTagProps = {
  entities: Entities;
  /** Records that colleagues logged to in CRMs that the user hasn't connected. */
  unknownCount: number;
};

/** The spinner stays this long after a write, so that it doesn't flicker between quick updates. */
const SPINNER_LINGER_MS = 1000;

function entityPushState(entities: Entities) {
  if (entities.some(({ state }) => state === 'PENDING')) return 'pending';
  return entities.some(({ state }) => state === 'FAILED') ? 'failed' : 'none';
}

/** How many CRM records a call is logged to. */
export function CrmEntityTag({ entities, unknownCount }: CrmEntityTagProps) {
  const state = entityPushState(entities);
  const [isSpinning, setIsSpinning] = useState(false);
  if (state === 'pending' && !isSpinning) setIsSpinning(true);
  useTimeout(() => setIsSpinning(false), isSpinning && state !== 'pending' ? SPINNER_LINGER_MS : null);

  return (
    <span className={styles.tag} data-crm-tag={isSpinning ? 'pending' : state}>
      {state === 'failed' && !isSpinning ? (
        <>
          <Icons.Warning size={16} className={styles.failed} />
          <span className="sr-only">{t(k.callLogging_slideOver_associationErrorBanner_text)}</span>
        </>
      ) : (
        <>
          <Icons.Integrations size={16} />
          {isSpinning ? <Spinner size="small" /> : entities.length + unknownCount}
          <span className="sr-only">
            {t(
              isSpinning
                ? k.callLogging_ListItemThreadEvent_entities_pending
                : k.callLogging_slideOver_associationSelect_additionalText,
            )}
          </span>
        </>
      )}
    </span>
  );
}
