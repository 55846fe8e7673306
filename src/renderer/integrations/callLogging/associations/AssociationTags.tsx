/*
 * Turns the selection into a row of tags for one owner and adds a hint when one of those records
 * has been picked more than once. Labels are looked up among the labelled candidates, since a
 * selected entry may be a bare reference. An empty selection gives a single dimmed tag instead.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { getIntegrationDisplayName } from '@/renderer/core/crm/contactIntegrations';
import { entityHash, type IntegrationEntity, sameEntity } from '@/renderer/core/crm/entities';
import { useAppSelector } from '@/renderer/store';
import { Skeleton } from '@/renderer/ui';
import styles from './AssociationTags.module.css';
import type { LabeledEntity } from './useLabeledEntities';

type AssociationTagsProps = {
  /** Everybody's; those of `owner` are shown. */
  selectedEntities: IntegrationEntity[];
  /**
   * Compared strictly, so undefined shows the entries that have no owner.
   */
  owner: string | undefined;
  labeledEntities: LabeledEntity[];
  isLoading: boolean;
  areLabelsLoading: boolean;
};

export function AssociationTags({
  selectedEntities,
  owner,
  labeledEntities,
  isLoading,
  areLabelsLoading,
}: AssociationTagsProps) {
  const integrations = useAppSelector((state) => state.integrations.supportedIntegrations);
  // The filter limits the chips to the owner's entries, but count runs over everybody's. If the
  // owner and one colleague have both picked the same record, there is one chip with a count of 2.
  const chips = selectedEntities
    .filter((entity) => entity.owner === owner)
    .map((entity) => ({
      key: entityHash(entity),
      source: entity.source,
      label: labeledEntities.find(sameEntity(entity))?.label,
      count: selectedEntities.filter(sameEntity(entity)).length,
    }))
    .sort((a, b) => (a.label && b.label ? a.label.localeCompare(b.label) : 0));
  // A single hint is shown at most, for the first such chip in the sorted order, and none if that
  // chip has no label. The number in it includes the owner's own pick.
  const duplicate = chips.find(({ count }) => count > 1);

  return (
    <>
      <ul className={styles.tags} aria-label={t(k.callLogging_slideOver_associationSelect_headline)}>
        {chips.map(({ key, label }) => (
          <AssociationTag
            key={key}
            label={label ?? t(k.global_unknown)}
            loading={label === undefined && (isLoading || areLabelsLoading)}
          />
        ))}
        {chips.length === 0 && (
          <AssociationTag label={t(k.associationSelect_tag_nothingSelected)} loading={isLoading} isDimmed />
        )}
      </ul>
      {duplicate?.label && (
        <p className={styles.hint}>
          <Icons.Info />
          {t(
            k.callLogging_slideOver_duplicateEntities_hint,
            duplicate.count,
            getIntegrationDisplayName(duplicate.source, integrations),
          )}
        </p>
      )}
    </>
  );
}

function AssociationTag({
  label,
  loading,
  isDimmed,
}: {
  label: string;
  loading: boolean;
  isDimmed?: boolean;
}) {
  // A chip without a label stays a placeholder while the selection or the labels are loading. If
  // no label is found by then, the caller's text for an unknown record appears.
  return loading ? (
    <li className={styles.placeholder}>
      <Skeleton type="tag" width={112} height={24} />
    </li>
  ) : (
    <li className={clsx(styles.tag, isDimmed && styles.dimmed)} title={label}>
      {label}
    </li>
  );
}
