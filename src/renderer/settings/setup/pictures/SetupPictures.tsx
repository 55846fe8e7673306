/*
 * Draws three still pictures for the setup as plain markup, with cards placed by fixed offsets on
 * a stage. The pictures share small parts: CallCard frames a call and puts its children below the
 * caller, Caller gives the same person in each place, and Voice and Lines stand in for sound and
 * text. Nothing here holds state or reacts to input; what varies comes through props, translations
 * and styles.
 */
import clsx from 'clsx';
import type { CSSProperties, ReactNode } from 'react';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { Avatar } from '@/renderer/ui';
import styles from './SetupPictures.module.css';

// Drawn from the app's own tokens and icons, so they follow theme and language. Each stands on a stage of 350 × 500 px.

const CALLER = { name: 'Marlene Voss', company: 'Voss & Tal' };
/**
 * Bar heights in px, from left to right. The tallest is 32, which leaves 2 px above and below it
 * in the 36 px high drawing of Voice; a taller one than 36 would be cut off or spill over.
 */
const VOICE = [
  4, 8, 14, 10, 20, 28, 18, 10, 6, 12, 24, 32, 22, 14, 18, 26, 16, 8, 12, 20, 14, 8, 6, 10, 16, 10, 6, 4,
];

/** A running call, and what the app makes of it. */
export const WelcomePicture = () => (
  <div className={styles.stage}>
    <CallCard place={{ top: 24, left: 0 }} time="02:47">
      <Voice className={styles.onCall} />
      <div className={styles.discs}>
        <SolidIcons.InputDevice size={20} />
        <Icons.Keypad size={20} />
        <SolidIcons.Pause size={20} />
        <SolidIcons.EndCall size={20} className={styles.hangUp} />
      </div>
    </CallCard>
    <div className={styles.card} style={{ top: 208, right: 0, width: 256 }}>
      <div className={styles.row}>
        <SolidIcons.AiSparks size={14} className={styles.sparks} />
        <strong>{t(k.callAssistants_summary_ai_title)}</strong>
      </div>
      <Lines widths={[100, 92, 60]} />
      <strong>{t(k.global_feature_todos_label)}</strong>
      <div className={styles.row}>
        <Icons.DesktopCheckboxCheckmark className={styles.done} />
        <Lines widths={[78]} />
      </div>
      <div className={styles.row}>
        <span className={styles.open} />
        <Lines widths={[56]} />
      </div>
    </div>
    <div className={clsx(styles.card, styles.row)} style={{ top: 412, left: 24, width: 216 }}>
      <Icons.Integrations size={20} className={styles.tile} />
      <Lines widths={[90, 55]} />
      <Icons.CheckmarkCircle size={20} className={styles.success} />
    </div>
  </div>
);

/** A headset that hears and rings. */
export const AudioPicture = () => (
  <div className={styles.stage}>
    <div className={styles.rings}>
      <Icons.Headset size={72} />
    </div>
    <div className={clsx(styles.card, styles.row)} style={{ top: 52, left: 0 }}>
      <SolidIcons.InputDevice size={20} className={styles.tile} />
      <Voice count={20} />
    </div>
    <div className={clsx(styles.card, styles.row)} style={{ top: 384, right: 0, width: 232 }}>
      <SolidIcons.OutputDevice size={20} className={styles.tile} />
      <span className={styles.volume} />
      <Icons.CheckmarkCircle size={20} className={styles.success} />
    </div>
  </div>
);

/** A caller whose name comes from the connected systems. */
export const ContactsPicture = () => (
  <div className={styles.stage}>
    <svg aria-hidden="true" className={styles.wires} width={350} height={500}>
      <path d="M175 150v280M175 184c0 44-112 4-112 56M175 184c0 44 112 4 112 56M175 328c0-36-112 0-112-48M175 328c0-36 112 0 112-48" />
    </svg>
    <CallCard place={{ top: 24, left: 35 }}>
      <div className={styles.answers}>
        <span className={styles.hangUp}>
          <SolidIcons.EndCall size={20} />
        </span>
        <span className={styles.accept}>
          <SolidIcons.Call size={20} />
        </span>
      </div>
    </CallCard>
    <div className={styles.systems}>
      <Icons.CompanyContact size={24} />
      <SolidIcons.Integrations size={24} />
      <Icons.IntegrationTask size={24} />
    </div>
    <div className={styles.card} style={{ top: 340, left: 47, width: 256 }}>
      <div className={styles.row}>
        <Caller />
        <Icons.CheckmarkCircle size={20} className={styles.success} />
      </div>
      <div className={styles.row}>
        <Icons.CallIncoming />
        <Lines widths={[70]} />
      </div>
      <div className={styles.row}>
        <Icons.Note />
        <Lines widths={[92]} />
      </div>
    </div>
  </div>
);

/**
 * `place` goes into the inline style as it is, so it has to carry the offsets on the stage.
 * Without `time` the call reads as one that still rings, as in ContactsPicture.
 */
type CallCardProps = { place: CSSProperties; time?: string; children: ReactNode };

/**
 * The dark theme is set on an inner element, so the caller and the children take dark tokens in
 * both themes, while the outer element with the position stays in the theme of the page.
 */
const CallCard = ({ place, time, children }: CallCardProps) => (
  <div className={styles.call} style={place}>
    <div data-theme="dark">
      <div className={clsx(styles.row, styles.party)}>
        <Caller />
        <strong>{time}</strong>
      </div>
      {children}
    </div>
  </div>
);

/**
 * A fragment, so that the avatar and the text become direct children of the row around them and
 * are laid out next to its other items, such as the time in CallCard or the checkmark in
 * ContactsPicture.
 */
const Caller = () => (
  <>
    <Avatar type="contact" name={CALLER.name} tooltip={false} />
    <div className={styles.caller}>
      <strong>{CALLER.name}</strong>
      {CALLER.company}
    </div>
  </>
);

/**
 * Draws the first `count` bars as one path, each in a slot 8 px wide and centred on the middle
 * line at 18. The first bar, 4 high, becomes "M4 16v4", and the sixth, 28 high, "M44 4v28". With
 * 20 bars the drawing is 160 px wide. A count above the length of VOICE adds only empty width, as
 * there are no more bars to slice.
 */
const Voice = ({ count = VOICE.length, className }: { count?: number; className?: string }) => (
  <svg aria-hidden="true" className={clsx(styles.voice, className)} width={count * 8} height={36}>
    <path
      d={VOICE.slice(0, count)
        .map((height, index) => `M${4 + index * 8} ${18 - height / 2}v${height}`)
        .join('')}
    />
  </svg>
);

/** Stands for text; the widths are in percent. */
const Lines = ({ widths }: { widths: number[] }) => (
  <div className={styles.lines}>
    {widths.map((width) => (
      <span key={width} style={{ width: `${width}%` }} />
    ))}
  </div>
);
