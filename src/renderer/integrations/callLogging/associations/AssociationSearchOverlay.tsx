/*
 * Lets the user search the CRM records offered for a call and tick those it should be logged to.
 * Only the search text is kept here; the selection belongs to the parent. A tick is reported
 * through `onPick` and shows once the parent passes down the new selection. Records are matched
 * with the selection by `sameEntity`, so the two lists need not share objects. Accepting and
 * leaving are reported as well, and closing is left to the parent.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { entityHash, type IntegrationEntity, sameEntity } from '@/renderer/core/crm/entities';
import {
  Button,
  ButtonSize,
  ButtonType,
  Checkbox,
  ScrollContainer,
  type SearchHighlight,
  SearchHighlightText,
  SearchInput,
} from '@/renderer/ui';
import styles from './AssociationSearchOverlay.module.css';
import { searchAssociations } from './searchAssociations';
import type { LabeledEntity } from './useLabeledEntities';

type AssociationSearchOverlayProps = {
  associations: LabeledEntity[];
  selectedEntities: IntegrationEntity[];
  /**
   * The flag is the state the user wants now, not the one before the click.
   */
  onPick: (entity: IntegrationEntity, isSelected: boolean) => void;
  onAccept: () => void;
  /** The focus goes on to something else, which the overlay may lie on. */
  onLeave: (target: Element) => void;
};

export function AssociationSearchOverlay({
  associations,
  selectedEntities,
  onPick,
  onAccept,
  onLeave,
}: AssociationSearchOverlayProps) {
  const [text, setText] = useState('');
  // Worked out on each render, so records that arrive while somebody types are searched with the
  // same text. The count announced below adds up the groups: one of 3 and one of 2 give 5.
  const groups = searchAssociations(associations, text);
  // The first record decides the wording for the whole list. An empty list, or any source other
  // than Salesforce, gets the HubSpot text.
  const placeholder = t(
    associations[0]?.source === 'SALESFORCE'
      ? k.global_searchInput_searchAssociation_salesforce
      : k.global_searchInput_searchAssociation_hubspot,
  );
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only watches the focus
    <div
      className={styles.overlay}
      onBlur={({ currentTarget, relatedTarget }) => {
        // In React, blur bubbles, so this hears of every field inside. `relatedTarget` is the
        // element that gets the focus. It is null when no element does, for instance on a click on
        // plain background, and that is not reported; nor is a move within the overlay.
        if (relatedTarget && !currentTarget.contains(relatedTarget)) onLeave(relatedTarget);
      }}
    >
      <div className={styles.search}>
        <SearchInput
          value={text}
          onChange={setText}
          handleClear={() => setText('')}
          placeholder={placeholder}
          ariaLabel={placeholder}
          autoFocus
        />
        <span role="status" className={styles.found}>
          {t(k.global_searchInputDescription_results, groups.flatMap(({ items }) => items).length)}
        </span>
      </div>
      <ScrollContainer gutter="only-when-needed" className={styles.results}>
        {groups.map(({ type, label, items }) => (
          <section key={type} className={styles.group}>
            <h4>{`${label} ${items.length}`}</h4>
            <ul>
              {items.map(({ document, highlights }) => (
                <CrmEntityCheckItem
                  key={entityHash(document)}
                  item={document}
                  picks={selectedEntities.filter(sameEntity(document))}
                  match={highlights[0]}
                  onCheckedChange={(checked) => onPick(document, checked)}
                />
              ))}
            </ul>
          </section>
        ))}
      </ScrollContainer>
      <Button
        buttonType={ButtonType.PRIMARY}
        buttonSize={ButtonSize.SMALL}
        className={styles.accept}
        onClick={onAccept}
      >
        <Icons.Check />
        {t(k.callLogging_slideOver_associationsSelect_button_label)}
      </Button>
    </div>
  );
}

type CrmEntityCheckItemProps = {
  item: LabeledEntity;
  /** The entries of the selection that name this record. */
  picks: IntegrationEntity[];
  /**
   * The record's first highlight, if the search gave one.
   */
  match: SearchHighlight | undefined;
  onCheckedChange: (checked: boolean) => void;
};

/**
 * One record may have several entries in the selection, and a single one is enough to tick or lock
 * the box. An entry that is FAILED and has no log id leaves it ticked but free to be unticked. A
 * PENDING entry locks it, and so does a log id in any state.
 */
function CrmEntityCheckItem({ item, picks, match, onCheckedChange }: CrmEntityCheckItemProps) {
  // A log id with the state FAILED locks the box but does not earn the label, since that entry
  // does not count as logged.
  const isLogged = picks.some(({ logId, state }) => logId && state !== 'FAILED');
  // Undefined means that there is no subline, as for other types and for deals that do not say.
  // False is a real answer and gives the text for closed deals, hence the comparison with
  // undefined below.
  const isOpen = item.type === 'deals' ? item.additionalProperties?.isOpen : undefined;
  return (
    <li>
      <Checkbox
        checked={picks.length > 0}
        onCheckedChange={onCheckedChange}
        // What the CRM has, or is about to get, can't be taken back.
        disabled={picks.some(({ logId, state }) => logId || state === 'PENDING')}
        label={
          <span className={styles.label}>
            <SearchHighlightText text={item.label} searchHighlight={match} />
            {isLogged && ` (${t(k.callLogging_slideOver_associationSelect_additionalText)})`}
          </span>
        }
        subline={
          isOpen !== undefined && (
            <em>{t(isOpen ? k.global_deal_description_open : k.global_deal_description_closed)}</em>
          )
        }
      />
    </li>
  );
}
