/*
 * Lists each icon set in a section of its own, with every icon above its export name.
 */
import { DialpadIcons, Icons, SolidIcons } from '@/renderer/assets/icons';
import { Section } from '../Section';
import styles from './IconSection.module.css';

/**
 * Keys become section titles, and 'Dial pad' is also compared with below: renaming it would give
 * those icons the default and 24 sizes instead of 46 with a second colour.
 */
const sets = { Line: Icons, Solid: SolidIcons, 'Dial pad': DialpadIcons };

export const IconSection = () =>
  Object.entries(sets).map(([title, icons]) => (
    <Section key={title} title={`${title} icons`}>
      <ul className={styles.icons}>
        {Object.entries(icons).map(([name, Icon]) => (
          <li key={name}>
            {title === 'Dial pad' ? (
              <Icon size={46} color2="var(--zel-color-global-background-neutral-moderate-default)" />
            ) : (
              <>
                <Icon />
                <Icon size={24} />
              </>
            )}
            <small>{name}</small>
          </li>
        ))}
      </ul>
    </Section>
  ));
