/*
 * Shows the partner of a thread as a button with avatar, title and CRM logo, next to a menu of
 * contact actions. Contact and number together determine the title, and whether a contact exists
 * decides what a click does: open its details or start creating one with the number. The menu gets
 * the same two values, so both ways act on the same partner.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import { ContactContextMenuItems } from '@/renderer/contacts/menus/ContactContextMenuItems';
import { startContactCreation } from '@/renderer/contacts/startContactCreation';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { displayTitleFor } from '@/renderer/core/crm/displayTitleFor';
import {
  findIntegrationByName,
  integrationLogoForTheme,
  setCurrentSlideover,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';
import { Menu, useTheme } from '@/renderer/ui';
import { PartnerAvatar } from '../../PartnerAvatar';
import pane from '../../pane.module.css';
import styles from './ThreadHeader.module.css';

type ThreadPartnerButtonProps = { contact?: ContactRecord; phoneNumber: string };

/**
 * Shared by the click and the menu, so that a contact begun either way is reported with the same
 * starting point.
 */
const CREATION_STARTING_POINT = 'Dialog Header';

/** Whom the thread is with. A click shows the contact, or begins one for a bare number. */
export function ThreadPartnerButton({ contact, phoneNumber }: ThreadPartnerButtonProps) {
  const dispatch = useAppDispatch();
  // The title is worked out for the user's region, and the contact may be undefined. The subtitle
  // can be empty and is then left out.
  const { title, subTitle } = displayTitleFor(
    phoneNumber,
    contact,
    null,
    useCurrentUser().getPhoneNumberRegion(),
  );
  const open = () =>
    contact
      ? dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact } }))
      : dispatch(startContactCreation(CREATION_STARTING_POINT, phoneNumber));

  // The menu is a sibling of the button, not its child, because a button inside a button isn't
  // valid HTML and a click on the menu would reach the outer one too.
  return (
    <div className={styles.partner}>
      <button type="button" className={styles.partnerButton} onClick={open}>
        <PartnerAvatar contact={contact} phoneNumber={phoneNumber} />
        <span className={clsx(pane.oneLine, styles.title)}>{title}</span>
        {contact && <SourceLogo source={contact.source} />}
        {subTitle && <span className={clsx(pane.oneLine, styles.subTitle)}>{subTitle}</span>}
      </button>
      <Menu>
        <Menu.Trigger ariaLabel={t(k.global_button_openContextMenu_alt)}>
          <SolidIcons.Expand size={16} />
        </Menu.Trigger>
        <Menu.List sideOffset={8}>
          <ContactContextMenuItems
            contact={contact}
            phoneNumber={phoneNumber}
            favoritesStartingPoint="Contact Dialog"
            contactCreationStartingPoint={CREATION_STARTING_POINT}
          />
        </Menu.List>
      </Menu>
    </div>
  );
}

/** The CRM that a contact comes from; the company's own address book has no logo. */
function SourceLogo({ source }: { source: string }) {
  // The logo depends on the theme, so a change of theme picks it anew.
  const theme = useTheme();
  const integration = useAppSelector(({ integrations }) =>
    findIntegrationByName(integrations.supportedIntegrations, source),
  );
  // Becomes falsy in three cases: the source matches no supported integration, it is 'PARLONA', or
  // there is no logo for the theme. A logo that passes also proves that the integration exists,
  // which is why its displayName can be read below without a check.
  const logo = integration && source !== 'PARLONA' && integrationLogoForTheme(integration, theme);
  return logo ? (
    <img className={styles.logo} src={logo} alt={`${integration.displayName} Logo`} width={16} height={16} />
  ) : null;
}
