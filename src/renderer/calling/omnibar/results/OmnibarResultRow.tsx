/*
 * Chooses the number or the contact row by the type of the field, and binds the list's callbacks
 * to that field.
 */
import { memo } from 'react';
import type { ResultField } from '@/renderer/contacts/search/searchResults';
import type { OmnibarSearchType } from '../resolveOmnibarParams';
import { OmnibarContactRow } from './OmnibarContactRow';
import { OmnibarNumberRow } from './OmnibarNumberRow';

type OmnibarResultRowProps = {
  searchType: OmnibarSearchType;
  field: ResultField;
  isSelected?: boolean;
  hasKeyboardFocus?: boolean;
  detailMode?: boolean;
  /** The place in a list of which only a part is drawn. */
  position?: number;
  count?: number;
  onChoose?: (field: ResultField) => void;
  onDetailClick: (field: ResultField) => void;
};

/**
 * memo skips a row only while its props stay identical, so the parent should pass stable
 * callbacks. The closures per field are made in here, as new ones from the list would defeat it.
 */
export const OmnibarResultRow = memo(function OmnibarResultRow({
  field,
  onChoose,
  onDetailClick,
  ...row
}: OmnibarResultRowProps) {
  // Without onChoose the click handler stays undefined, so the row can tell that it can't be
  // chosen.
  const actions = {
    onClick: onChoose && (() => onChoose(field)),
    onDetailClick: () => onDetailClick(field),
  };
  return field.type === 'number' ? (
    <OmnibarNumberRow field={field} {...row} {...actions} />
  ) : (
    <OmnibarContactRow field={field} {...row} {...actions} />
  );
});
