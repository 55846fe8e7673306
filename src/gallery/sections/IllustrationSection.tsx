import * as illustrations from '@/renderer/assets/illustrations';
import { Line, Section } from '../Section';

const { AnimatedCardsIllustration: _, ...shown } = illustrations;

export const IllustrationSection = () => (
  <Section title="Illustrations">
    <Line>
      {Object.entries(shown).map(([name, Illustration]) => (
        <Illustration key={name} />
      ))}
    </Line>
  </Section>
);
