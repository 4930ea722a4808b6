/*
 * Shows a list of example companies for the gallery, with and without checkboxes. Opening a row
 * and ticking it are separate: each has its own state, so the highlighted row need not be among
 * the ticked ones.
 */
import { MapPin, Quote, UserRound } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '../controls/button';
import { Checkbox } from '../controls/checkbox';
import type { GalleryEntry } from '../gallery-entry';
import { ContentCard } from './ContentCard';
import { COMPANIES, type ExampleCompany } from './example-companies';
import { inEveryState } from './in-every-state';
import { ListRow, RowList } from './RowList';

/**
 * Without `picks` the rows get no leading element, and the ticked ids have no visible effect.
 */
function Companies({ companies, picks }: { companies: readonly ExampleCompany[]; picks?: boolean }) {
  const [open, setOpen] = useState<number>();
  // Starts with id 2 ticked, so the state with checkboxes shows both looks at once.
  const [picked, setPicked] = useState<readonly number[]>([2]);
  // Builds a new array each time: from [2], ticking 5 gives [2, 5], and unticking 2 then leaves
  // [5].
  const pick = (id: number, isOn: boolean) =>
    setPicked(isOn ? [...picked, id] : picked.filter((other) => other !== id));
  return (
    <RowList label="潜客">
      {companies.map(({ id, name, industry, place, contact, seen }) => (
        <ListRow
          key={id}
          name={name}
          second={industry}
          leading={
            picks ? (
              <Checkbox
                label={`选择 ${name}`}
                hidesLabel
                checked={picked.includes(id)}
                onChange={(isOn) => pick(id, isOn)}
              />
            ) : null
          }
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
  states: {
    ...inEveryState(
      '潜客列表',
      COMPANIES,
      (companies) => <Companies companies={companies} />,
      (content) => <ContentCard holdsRows>{content}</ContentCard>,
    ),
    可多选: (
      <ContentCard holdsRows>
        <Companies companies={COMPANIES} picks />
      </ContentCard>
    ),
  },
} satisfies GalleryEntry;
