import type { OmnibarField } from '../omnibarTypes';
import { OmnibarContactRow } from './OmnibarContactRow';
import { OmnibarNumberRow } from './OmnibarNumberRow';
import type { ResultRowProps } from './ResultRow';

export type OmnibarResultRowProps = Omit<ResultRowProps, 'label' | 'dialLabel' | 'number' | 'children'> & {
  field: OmnibarField;
};

export const OmnibarResultRow = ({ field, ...row }: OmnibarResultRowProps) =>
  field.type === 'number' ? (
    <OmnibarNumberRow field={field} {...row} />
  ) : (
    <OmnibarContactRow field={field} {...row} />
  );
