import { MapPin, Quote, UserRound } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '../controls/button';
import type { GalleryEntry } from '../gallery-entry';
import { ContentCard } from './ContentCard';
import { COMPANIES, type ExampleCompany } from './example-companies';
import { inEveryState } from './in-every-state';
import { ListRow, RowList } from './RowList';

function Companies({ companies }: { companies: readonly ExampleCompany[] }) {
  const [open, setOpen] = useState<number>();
  return (
    <RowList label="潜客">
      {companies.map(({ id, name, industry, place, contact, seen }) => (
        <ListRow
          key={id}
          name={name}
          second={industry}
          facts={[
            { Icon: MapPin, text: place },
            { Icon: UserRound, text: contact },
          ]}
          end={seen}
          tools={<IconButton Icon={Quote} label={`向助手询问 ${name}`} title="引用到对话" />}
          isSelected={id === open}
          onOpen={() => setOpen(id)}
        />
      ))}
    </RowList>
  );
}

export default {
  title: '列表',
  wide: 'half',
  states: inEveryState(
    '潜客列表',
    COMPANIES,
    (companies) => <Companies companies={companies} />,
    (content) => <ContentCard holdsRows>{content}</ContentCard>,
  ),
} satisfies GalleryEntry;
