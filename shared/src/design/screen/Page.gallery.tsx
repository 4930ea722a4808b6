/*
 * Shows a whole screen for the gallery: a page with title, buttons, search and filter tabs above a
 * column of cards. The frame holds the state of the toolbar, and the cards come in as children, so
 * the same frame surrounds each state from `inEveryState` as well as the wide variant. The toolbar
 * does not filter the cards; typing or choosing a tab changes only the controls themselves.
 */
import { MapPin, Plus } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { Button } from '../controls/button';
import { GeneralSearchInput } from '../controls/field';
import type { GalleryEntry } from '../gallery-entry';
import { ContentCard } from './ContentCard';
import { COMPANIES } from './example-companies';
import { FigureStrip } from './FigureStrip';
import { FilterTabs } from './FilterTabs';
import { inEveryState } from './in-every-state';
import { Page, Toolbar } from './Page';
import { ListRow, RowList } from './RowList';

function Companies({ wide = false, children }: { wide?: boolean; children: ReactNode }) {
  // The union ties the chosen tab to the three keys in `tabs`, so a misspelt key does not compile.
  const [part, setPart] = useState<'all' | 'reachable' | 'gone'>('all');
  const [search, setSearch] = useState('');
  // The fixed height makes the page scroll inside its frame, which shows the title and toolbar
  // staying in place. The counts cover the cases of a tab: 146 is above 99 and becomes "99+", 38
  // is shown unchanged, and 0 still appears because only an undefined count is hidden. The full
  // 146 stands at the right end.
  return (
    <div style={{ height: 520, border: '1px solid var(--c-border-1)' }}>
      <Page
        title="潜客"
        wide={wide}
        actions={
          <>
            <Button>导入</Button>
            <Button tone="primary" Icon={Plus}>
              新建潜客
            </Button>
          </>
        }
        toolbar={
          <Toolbar
            search={
              <GeneralSearchInput
                value={search}
                onChangeText={setSearch}
                placeholder="搜索公司、地区或行业"
              />
            }
            end="共 146 家"
          >
            <FilterTabs
              label="潜客状态"
              chosen={part}
              onChoose={setPart}
              tabs={[
                { key: 'all', label: '全部', count: 146 },
                { key: 'reachable', label: '有联系人', count: 38 },
                { key: 'gone', label: '回收站', count: 0 },
              ]}
            />
          </Toolbar>
        }
      >
        {children}
      </Page>
    </div>
  );
}

/**
 * The list puts a padded card with figures above one without padding for the rows, to show both
 * kinds in one column. The last state sets `wide`, which raises the content width from 880 to 1200
 * px.
 */
export default {
  title: '页面',
  wide: true,
  states: {
    ...inEveryState(
      '潜客列表',
      COMPANIES,
      (companies) => (
        <>
          <ContentCard title="本周">
            <FigureStrip
              figures={[
                { label: '新增潜客', value: 12, unit: '家' },
                { label: '有联系人', value: 9, unit: '家' },
                { label: '高匹配度', value: 5, unit: '家' },
              ]}
            />
          </ContentCard>
          <ContentCard holdsRows>
            <RowList label="潜客">
              {companies.map(({ id, name, industry, place, seen }) => (
                <ListRow
                  key={id}
                  name={name}
                  second={industry}
                  facts={[{ Icon: MapPin, text: place }]}
                  end={seen}
                  onOpen={() => {}}
                />
              ))}
            </RowList>
          </ContentCard>
        </>
      ),
      (content) => <Companies>{content}</Companies>,
    ),
    宽栏: (
      <Companies wide>{<ContentCard title="表格用 1200 的栏宽">放不下的列横向滚动。</ContentCard>}</Companies>
    ),
  },
} satisfies GalleryEntry;
