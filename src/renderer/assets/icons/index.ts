export type { IconComponent } from './createIcon';
export { DialpadIcons } from './DialpadIcons';
export { Icons } from './Icons';
export { SolidIcons } from './SolidIcons';
