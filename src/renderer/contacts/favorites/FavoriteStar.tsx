/*
 * Draws the star from the solid icon set when filled, else from the regular one.
 */
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import styles from './FavoriteStar.module.css';

export const FavoriteStar = ({ isFilled }: { isFilled: boolean }) =>
  isFilled ? <SolidIcons.Favorite size={16} className={styles.star} /> : <Icons.Favorite size={16} />;
