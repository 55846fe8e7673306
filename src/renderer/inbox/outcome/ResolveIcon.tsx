import { Icons } from '@/renderer/assets/icons';
import { SuccessCheckIcon } from '@/renderer/ui';

/** Shows what a click does: a check mark for marking done, a ring for opening again. */
export const ResolveIcon = ({ isOpen }: { isOpen: boolean }) => (
  <SuccessCheckIcon icon={<Icons.EventOpen size={16} />} isSuccess={isOpen} size="small" />
);
