/*
 * Renders the section where a user sees and changes the CRM records tied to a call. The caller
 * owns the selection: a pick builds a new list for onChange, and the change shows once it comes
 * back in selectedEntities. The component itself keeps just whether the search overlay is open.
 * Candidates get their labels first, and the labelled list then serves both the tags and the
 * overlay.
 */
import { type ReactNode, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { type IntegrationEntity, sameEntity, toEntityReference } from '@/renderer/core/crm/entities';
import { type CallLogIdentifier, showDialog, useAppDispatch, useCurrentUser } from '@/renderer/store';
import { Button, ButtonSize, InlineBanner, Menu, SlideOverSection } from '@/renderer/ui';
import { AssociationSearchOverlay } from './AssociationSearchOverlay';
import styles from './AssociationSelect.module.css';
import { AssociationTags } from './AssociationTags';
import { useLabeledEntities } from './useLabeledEntities';

type AssociationSelectProps = {
  callLogIdentifier: CallLogIdentifier;
  inCall: boolean;
  /** What can be picked. */
  associations: IntegrationEntity[];
  /** Everybody's picks. */
  selectedEntities: IntegrationEntity[];
  /**
   * Locks the add button while true. Labels have a loading flag of their own, which leaves the
   * button usable.
   */
  isLoading: boolean;
  disabled?: boolean;
  banner: ReactNode;
  onChange: (selection: IntegrationEntity[]) => void;
  /**
   * Called when the overlay is confirmed and also when the user leaves it for anything but the add
   * button. It runs before the overlay is reported as closed.
   */
  onAccept?: () => void;
  onDialogVisibilityChanged?: (isVisible: boolean) => void;
};

/** Shows and picks the CRM records that a call is logged to. */
export function AssociationSelect({
  callLogIdentifier,
  inCall,
  associations,
  selectedEntities,
  isLoading,
  disabled = false,
  banner,
  onChange,
  onAccept,
  onDialogVisibilityChanged,
}: AssociationSelectProps) {
  const { webUserId } = useCurrentUser();
  // A log without an owner is treated as the current user's. The result decides three things:
  // whether the add button appears, whose tags are shown and which owner a new pick is given.
  const owner = callLogIdentifier.owner ?? webUserId ?? undefined;
  // Candidates that have no label yet are absent from labeledEntities, so the overlay can grow
  // while labels arrive.
  const { labeledEntities, isLoading: areLabelsLoading } = useLabeledEntities(associations);
  const [isOpen, setIsOpen] = useState(false);
  // Used to hand focus back after a confirmation and to recognise the button as the target when
  // focus leaves the overlay. Without that exception, a press on the button could close the
  // overlay first and then open it again through toggle.
  const addButton = useRef<HTMLButtonElement>(null);
  const properties = { call_id: callLogIdentifier.sessionId, in_call: inCall };

  const changeOpen = (open: boolean) => {
    setIsOpen(open);
    onDialogVisibilityChanged?.(open);
  };
  const toggle = () => {
    amplitudeTrack({ name: 'CRM Entity Selection Dialog Opened', properties });
    changeOpen(!isOpen);
  };
  const pick = (entity: IntegrationEntity, selected: boolean) => {
    // Matching entries are dropped before the pick is added, so picking a record twice doesn't
    // list it twice. With A and B selected, picking C gives A, B, C, and unpicking A gives just B.
    const rest = selectedEntities.filter((other) => !sameEntity(entity)(other));
    // The candidate is cut down to a reference and stamped with the owner. AssociationTags filters
    // by that owner, so a pick with a different stamp wouldn't show up among the tags.
    onChange(selected ? [...rest, { ...toEntityReference(entity), owner }] : rest);
    amplitudeTrack({
      name: 'CRM Entity Selection Changed',
      properties: { call_id: properties.call_id, crm_entity_type: entity.type, selected },
    });
  };
  const accept = () => {
    amplitudeTrack({ name: 'CRM Entity Selection Dialog Closed', properties });
    onAccept?.();
    changeOpen(false);
  };

  const actions = (
    <div className={styles.actions}>
      {owner === webUserId && (
        <Button
          ref={addButton}
          buttonSize={ButtonSize.MICRO}
          className={styles.add}
          aria-expanded={isOpen}
          disabled={disabled || isLoading}
          onClick={toggle}
        >
          <Icons.Add />
          {t(k.callLogging_slideOver_associationSelect_button)}
        </Button>
      )}
      <SettingsMenu />
    </div>
  );
  return (
    <SlideOverSection headline={t(k.callLogging_slideOver_associationSelect_headline)} action={actions}>
      <div className={styles.content}>
        {banner}
        {selectedEntities.some(({ state }) => state === 'FAILED') && (
          <InlineBanner message={t(k.callLogging_slideOver_associationErrorBanner_text)} />
        )}
        <AssociationTags
          selectedEntities={selectedEntities}
          owner={owner}
          labeledEntities={labeledEntities}
          isLoading={isLoading}
          areLabelsLoading={areLabelsLoading}
        />
        {isOpen && !disabled && (
          <AssociationSearchOverlay
            associations={labeledEntities}
            selectedEntities={selectedEntities}
            onPick={pick}
            onAccept={() => {
              accept();
              // The confirmed overlay is about to unmount, so focus goes back to the button that
              // opened it. When the user leaves by going elsewhere, focus isn't moved.
              addButton.current?.focus();
            }}
            onLeave={(target) => target !== addButton.current && accept()}
          />
        )}
      </div>
    </SlideOverSection>
  );
}

/**
 * Stands beside the add button but doesn't depend on the owner, so it is also there on a log that
 * the user can't add to.
 */
function SettingsMenu() {
  const dispatch = useAppDispatch();
  return (
    <Menu>
      <Menu.Trigger>
        <Icons.ContextMenuAlt />
      </Menu.Trigger>
      <Menu.List align="end">
        <Menu.List.Item onClick={() => dispatch(showDialog({ type: 'settings', subPath: 'integrations' }))}>
          <Icons.Edit />
          {t(k.global_button_goToSettings_label)}
        </Menu.List.Item>
      </Menu.List>
    </Menu>
  );
}
