/*
 * Registers each call icon's symbol in the sprite as soon as the module is imported, then builds a
 * component that refers to the symbol by the same id.
 */
import { createIcon, type IconComponent } from '@/renderer/assets/icons/createIcon';
import { registerSpriteSymbol } from '@/renderer/assets/icons/sprite';
import symbols from './call.icons.json';

function create(name: keyof typeof symbols): IconComponent {
  const symbolId = `icon-call-zel-icon-${name}`;
  registerSpriteSymbol(symbols[name], symbolId);
  return createIcon(symbolId, `zel-icon-${name}`);
}

export const AbortTransferIcon = create('abort_transfer');
/** Two devices with arrows between them. */
export const ContinuedElsewhereIcon = create('continued_elsewhere');
