import { SolidIcons } from '@/renderer/assets/icons';
import styles from './FormError.module.css';

type FormErrorProps = { id?: string; children: string };

/** Says below a field what is wrong with it. */
export const FormError = ({ id, children }: FormErrorProps) => (
  <div id={id} role="alert" className={styles.error}>
    <SolidIcons.FormError size={16} />
    {children}
  </div>
);
