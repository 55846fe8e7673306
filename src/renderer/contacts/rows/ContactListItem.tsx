/*
 * Renders a contact as a button row with profile, arrow and, for test accounts, the logo of its
 * source. A click puts the contact into the slideover state, and the row reads that same state
 * back to mark itself as current.
 */
import clsx from 'clsx';
import { Icons } from '@/renderer/assets/icons';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import {
  findIntegrationByName,
  integrationLogoForTheme,
  setCurrentSlideover,
  useAppDispatch,
  useAppSelector,
} from '@/renderer/store';
import { TestAccountOnlyFieldset, useFocusWhen, useTheme } from '@/renderer/ui';
import { ContactProfile } from './ContactProfile';
import styles from './contactRow.module.css';

type ContactListItemProps = {
  contact: ContactRecord;
  isFocused?: boolean;
  onNavigate?: () => void;
  className?: string;
};

/** A row that opens the contact's detail, and is marked as current while that is open. */
export function ContactListItem({ contact, isFocused = false, onNavigate, className }: ContactListItemProps) {
  const dispatch = useAppDispatch();
  // Lets the surrounding list move the keyboard focus by changing `isFocused`.
  const row = useFocusWhen<HTMLButtonElement>(isFocused);
  // Decides whether a colleague's presence replaces the subtitle in words; otherwise
  // ContactProfile gives it to screen readers only.
  const hasZelPbx = useAppSelector((state) => !!state.accountFeatureFlags.hasZelPbx);
  // The detail slideover holds the whole contact and the edit slideover only its id, hence the two
  // comparisons. Returning a plain boolean spares the other rows a new render when the selection
  // moves.
  const isCurrent = useAppSelector(
    ({ slideover: { currentSlideover: open } }) =>
      (open?.type === 'contactDetail' && open.params.contact.id === contact.id) ||
      (open?.type === 'contactEdit' && open.params.id === contact.id),
  );
  const showDetail = () => {
    dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact } }));
    onNavigate?.();
  };
  // `|| undefined` removes `aria-current` from the other rows instead of writing "false".
  return (
    <button
      ref={row}
      type="button"
      aria-current={isCurrent || undefined}
      className={clsx(styles.row, className)}
      onClick={showDetail}
    >
      <ContactProfile contact={contact} showsStatusLabel={hasZelPbx} />
      <TestAccountOnlyFieldset invisibleText className={styles.logo}>
        <IntegrationLogo name={contact.source} />
      </TestAccountOnlyFieldset>
      <Icons.NavigateNext size={16} />
    </button>
  );
}

function IntegrationLogo({ name }: { name: string }) {
  const theme = useTheme();
  const integration = useAppSelector(({ integrations }) =>
    findIntegrationByName(integrations.supportedIntegrations, name),
  );
  // A source that is not among the supported integrations gives no logo, and nothing is rendered.
  const logo = integration && integrationLogoForTheme(integration, theme);
  return logo && <img src={logo} alt={`${name} logo`} width={20} />;
}
