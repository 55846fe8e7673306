/*
 * Shows menus, a popover and tooltips that can be tried out by hand. Menu items either copy a
 * text, set a message that is shown at the end of the line, or do nothing. The second menu keeps
 * its chosen device in state, and the third has a disabled trigger and null for its list.
 */
import { useState } from 'react';
import { Icons } from '@/renderer/assets/icons';
import {
  Button,
  CopyContextMenu,
  CssTooltip,
  copyToClipboard,
  FloatingPopover,
  Menu,
  MenuList,
  MenuRadioGroup,
  Tooltip,
} from '@/renderer/ui';
import { Line, Section } from '../Section';

/**
 * Taken out of `MenuList` so that the items below can be written short. `Divider` is therefore the
 * one that belongs to menus.
 */
const { Item, LinkItem, Divider } = MenuList;

export function MenuSection() {
  // Matches the `value` of one radio item, "headset" or "speakers". The group is controlled, so a
  // choice shows only once `setDevice` has stored it.
  const [device, setDevice] = useState('headset');
  // Starts empty and is set by two items, to "Contact details" or "Deleted"; nothing clears it
  // again. The `role="status"` element is rendered even while this is empty, since screen readers
  // announce changes more dependably in a live region that already exists.
  const [message, setMessage] = useState('');
  return (
    <Section title="Menus, popovers, tooltips">
      <Line>
        <Menu>
          <Menu.Trigger>
            <Icons.ContextMenuAlt />
          </Menu.Trigger>
          <Menu.List align="start">
            <Item value="copy" animate onClick={() => copyToClipboard('0221 4710284')}>
              <Icons.Copy />
              Copy phone number
            </Item>
            <Item value="details" onClick={() => setMessage('Contact details')}>
              <Icons.Contact />
              Show contact details
            </Item>
            <Item value="push">
              <Icons.Add />
              Push to CRM
            </Item>
            <LinkItem to="https://example.com">
              <Icons.Help />
              Help
            </LinkItem>
            <Divider />
            <Item value="delete" critical onClick={() => setMessage('Deleted')}>
              <Icons.Delete />
              Delete voicemail
            </Item>
          </Menu.List>
        </Menu>
        <Menu>
          <Menu.Trigger ariaLabel="Speaker">
            <Icons.OutputDevice />
          </Menu.Trigger>
          <Menu.List align="start">
            <MenuRadioGroup value={device} onValueChange={setDevice}>
              <MenuRadioGroup.Item value="headset" label="Headset Duo 45 (USB)" />
              <MenuRadioGroup.Item value="speakers" label="Built-in speakers" />
            </MenuRadioGroup>
          </Menu.List>
        </Menu>
        <Menu>
          <Menu.Trigger disabled>
            <Icons.ContextMenuAlt />
          </Menu.Trigger>
          <Menu.List>{null}</Menu.List>
        </Menu>
        <FloatingPopover
          ariaLabel="What’s new"
          placement="bottom-start"
          renderTrigger={(ref, props) => (
            <button type="button" ref={ref} {...props}>
              Popover
            </button>
          )}
          content={(close) => <Button onClick={() => close()}>Close</Button>}
        />
        <Tooltip content="Call Mobile: 0171 3920017">Tooltip</Tooltip>
        <CssTooltip tooltipContent="At once">Style tooltip</CssTooltip>
        <span role="status">{message}</span>
      </Line>
      <CopyContextMenu copyOnClick={() => copyToClipboard('Marlene Voss')}>
        A right-click copies this
      </CopyContextMenu>
    </Section>
  );
}
