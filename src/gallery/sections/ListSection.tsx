/*
 * Shows list rows that can be clicked, with one shared state telling which row was clicked last.
 * The rows of the first list and the channel rows write their name into `chosen`, and the "Chosen"
 * row shows it.
 */
import { useState } from 'react';
import { InfoListItem, ListItem, ScrollContainer } from '@/renderer/ui';
import { Half, Section } from '../Section';

export function ListSection() {
  // The empty string stands for no choice: `chosen || 'Nothing yet'` then falls back to the second
  // text. A click on the "Chosen" row sets it back to that.
  const [chosen, setChosen] = useState('');
  return (
    <Section title="Lists">
      <Half>
        <ul>
          <ListItem onClick={() => setChosen('Quote')} isContextMenuOpened={false}>
            Quote for 14 ceiling panels
          </ListItem>
          <ListItem onClick={() => setChosen('Delivery')} extention={<li>Gate 4, weekdays before 10</li>}>
            Delivery moved to Thursday
          </ListItem>
        </ul>
        <ul>
          <InfoListItem title="Company" content="Voss & Tal Architekten" />
          <li>
            <InfoListItem title="Chosen" content={chosen || 'Nothing yet'} onClick={() => setChosen('')} />
          </li>
        </ul>
        <div style={{ height: 80 }}>
          <ScrollContainer borderHack gutter="right">
            {['Kundenservice', 'Bestellungen', 'Technik-Hotline', 'Showroom Köln', 'Messe 2026'].map(
              (name) => (
                <InfoListItem key={name} title="Channel" content={name} onClick={() => setChosen(name)} />
              ),
            )}
          </ScrollContainer>
        </div>
      </Half>
    </Section>
  );
}
