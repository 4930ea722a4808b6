import { useMemo, useState } from 'react';
import { loadedData } from '@/core/reading';
import { EmptyNotice } from '@/design/controls/loading';
import { Loaded, RowList } from '@/design/screen';
import type { ProspectTag } from '../../data/tag';
import { EditQuickFilterModal } from '../../filter/EditQuickFilterModal';
import { isQuickFilterTag, isSystemTag, sortTagsForDisplay } from '../../rules/tags';
import { useScopedProspectTags } from '../../rules/use-scoped-tags';
import { useCompanies } from '../../store/use-company';
import { CreateTagDialog } from './CreateTagDialog';
import { DeleteTagDialog } from './DeleteTagDialog';
import styles from '../dialogs.module.css';
import { ManagedList } from './ManagedList';
import { ManagedRow } from './ManagedRow';
import { RenameTagDialog } from './RenameTagDialog';
import { useAllTags, useTagsReading } from '../use-all-tags';
import { useSeaGroupsWithNotice } from '../use-sea-groups';

type Open = { what: 'new' } | { what: 'rename' | 'delete' | 'filter'; tag: ProspectTag };

const isDeletable = (tag: ProspectTag): boolean => isQuickFilterTag(tag) || !isSystemTag(tag);

/** Manages the user's tags and saved filters. */
export function TagManagePanel({ isPage = false }: { isPage?: boolean }) {
  const companies = useCompanies();
  const tags = useScopedProspectTags(useAllTags());
  const seaGroups = loadedData(useSeaGroupsWithNotice()) ?? [];
  const sorted = useMemo(() => sortTagsForDisplay(tags), [tags]);
  const [open, setOpen] = useState<Open | null>(null);
  const close = () => setOpen(null);
  const sections = [
    { title: '普通标签', what: 'rename', tags: sorted.filter((tag) => !isQuickFilterTag(tag)) },
    { title: '快捷筛选标签', what: 'filter', tags: sorted.filter(isQuickFilterTag) },
  ] as const;
  return (
    <>
      <ManagedList
        note="点击标签可编辑"
        addText="添加新标签"
        onAdd={() => setOpen({ what: 'new' })}
        isPage={isPage}
      >
        <Loaded reading={useTagsReading()} name="标签" empty={<EmptyNotice text="暂无标签" />}>
          {() =>
            sections.map((section) =>
              section.tags.length ? (
                <section key={section.title}>
                  <h3 className={styles.title}>{section.title}</h3>
                  <RowList label={section.title}>
                    {section.tags.map((tag) => (
                      <ManagedRow
                        key={tag.id}
                        name={tag.name}
                        color={tag.color}
                        isAmongColored={sorted.some(({ color }) => color)}
                        onEdit={() => setOpen({ what: section.what, tag })}
                        onDelete={isDeletable(tag) ? () => setOpen({ what: 'delete', tag }) : undefined}
                      />
                    ))}
                  </RowList>
                </section>
              ) : null,
            )
          }
        </Loaded>
      </ManagedList>
      {open?.what === 'new' ? <CreateTagDialog scopedTags={tags} onClose={close} /> : null}
      {open?.what === 'rename' ? <RenameTagDialog tag={open.tag} onClose={close} /> : null}
      {open?.what === 'delete' ? <DeleteTagDialog tag={open.tag} onClose={close} /> : null}
      {open?.what === 'filter' ? (
        <EditQuickFilterModal
          tag={open.tag}
          filterOptionCompanies={companies}
          availableTags={tags}
          seaGroups={seaGroups}
          onClose={close}
        />
      ) : null}
    </>
  );
}
