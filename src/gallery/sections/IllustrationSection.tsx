/*
 * Draws every export of the illustrations module, so each export there must be a component.
 */
import * as illustrations from '@/renderer/assets/illustrations';
import { Line, Section } from '../Section';

export const IllustrationSection = () => (
  <Section title="Illustrations">
    <Line>
      {Object.entries(illustrations).map(([name, Illustration]) => (
        <Illustration key={name} />
      ))}
    </Line>
  </Section>
);
