/*
 * Sets up the three-card illustration in five ways, by glyphs, sizes, angles, offsets and once the
 * accent. A card's width also selects its side in the drawing, so 66 and 67 aren't
 * interchangeable: they give 47.2 and 50.2.
 */
import { AnimatedCardsIllustration } from './AnimatedCardsIllustration';

export const ContactsEmptyIllustration = () => (
  <AnimatedCardsIllustration
    width={150}
    topRightOffset={10}
    bottomStartOffset={3}
    topLeft={{ glyph: 'letter_a', width: 79, height: 78, angle: -9.53 }}
    topRight={{ glyph: 'star', width: 70, height: 69, angle: 13.7 }}
    bottom={{ glyph: 'letter_e', width: 67, height: 66, angle: -5.58 }}
  />
);

/**
 * The check's width of 66 gives the smallest card and marks its drawing as small.
 */
export const InboxUnresolvedIllustration = () => (
  <AnimatedCardsIllustration
    width={140}
    bottomStartOffset={30}
    topLeft={{ glyph: 'missed_call', width: 71, height: 71, angle: -15.98 }}
    topRight={{ glyph: 'check', width: 66, height: 65, angle: 13.7 }}
    bottom={{ glyph: 'thumb_up', width: 79, height: 78, angle: -9.53 }}
  />
);

/**
 * Same sizes and angles as the unresolved one, with an accent of its own and a shorter way up for
 * the bottom card.
 */
export const InboxAllIllustration = () => (
  <AnimatedCardsIllustration
    accent="var(--zel-color-global-background-primary-intense-default)"
    width={140}
    bottomStartOffset={3}
    topLeft={{ glyph: 'incoming_call', width: 71, height: 71, angle: -15.98 }}
    topRight={{ glyph: 'missed_call', width: 66, height: 65, angle: 13.7 }}
    bottom={{ glyph: 'outgoing_call', width: 79, height: 78, angle: -9.53 }}
  />
);

export const ThreadEmptyIllustration = () => (
  <AnimatedCardsIllustration
    width={150}
    topRightOffset={10}
    bottomStartOffset={30}
    topLeft={{ glyph: 'person', width: 79, height: 78, angle: -9.53 }}
    topRight={{ glyph: 'clock', width: 70, height: 69, angle: 13.7 }}
    bottom={{ glyph: 'phone', width: 67, height: 66, angle: -5.58 }}
  />
);

/**
 * The phone card at 83 has the same side as one at 79, 59.7; the extra width gives room for its
 * steeper turn.
 */
export const PhonesEmptyIllustration = () => (
  <AnimatedCardsIllustration
    width={160}
    topLeftOffset={10}
    bottomStartOffset={30}
    topLeft={{ glyph: 'outgoing_call', width: 71, height: 70, angle: -16 }}
    topRight={{ glyph: 'phone', width: 83, height: 82, angle: 18.94 }}
    bottom={{ glyph: 'plus', width: 67, height: 66, angle: -5.58 }}
  />
);
