import { Section } from '../Section';

export const IllustrationSection = () => <Section title="Illustrations">{null}</Section>;
