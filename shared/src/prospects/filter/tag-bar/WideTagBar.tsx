import { Ellipsis, Tag } from 'lucide-react';
import { useRef, useState } from 'react';
import { Button, IconButton } from '@/design/controls/button';
import { ControlGroup } from '@/design/controls/group';
import { GeneralPopover } from '@/design/controls/popover';
import type { ProspectTag } from '../../data/tag';
import { partitionTags, sortTagsForDisplay } from '../../rules/tags';
import { fitTagBar } from './fit-tag-bar';
import type { CustomerProspectTagBarProps } from './props';
import styles from './tag-bar.module.css';
import { TagBarChip } from './TagBarChip';
import { useWidths } from './use-widths';

/** The tags in one row; those that do not fit are in a popover. Appears only in the gallery, see `CustomerProspectTagBar`. */
export function WideTagBar(props: CustomerProspectTagBarProps) {
  const { tags, onPressManage, leadingSlot, showManageButton = true } = props;
  const { activeFilterTagId, tagCounts } = props;
  const [isOpen, setOpen] = useState(false);
  const row = useRef<HTMLDivElement>(null);
  /** An invisible copy of the buttons, from which their widths are read: tags that do not fit have none in the row. */
  const copy = useRef<HTMLDivElement>(null);
  const widthOf = useWidths(row, copy);
  const { systemTags, customTags } = partitionTags(sortTagsForDisplay(tags));
  const fitting = fitTagBar({
    bar: widthOf('bar'),
    leading: leadingSlot ? widthOf('leading') : undefined,
    all: widthOf('all'),
    system: systemTags.map(({ id }) => widthOf(`${id}`)),
    custom: customTags.map(({ id }) => widthOf(`${id}`)),
    more: widthOf('more'),
    manage: showManageButton ? widthOf('manage') : undefined,
  });
  const hidden = [...systemTags.slice(fitting.system), ...customTags.slice(fitting.custom)];

  const choice = {
    activeFilterTagId,
    tagCounts,
    onSelectFilter(tagId: number | null) {
      setOpen(false);
      props.onSelectFilter(tagId);
    },
  };
  const renderChip = (tag: ProspectTag) => <TagBarChip key={tag.id} {...choice} tag={tag} />;
  const divider = <i className={styles.divider} />;
  const manage = (
    <Button size="small" Icon={Tag} onClick={onPressManage}>
      管理标签/分组
    </Button>
  );
  return (
    <div ref={row} className={styles.bar}>
      {leadingSlot ? (
        <>
          <div data-width="leading">{leadingSlot}</div>
          {divider}
        </>
      ) : null}
      <ControlGroup label="标签" className={styles.fitted}>
        <TagBarChip {...choice} tag="all" />
        {systemTags.slice(0, fitting.system).map(renderChip)}
        {fitting.system && fitting.custom ? divider : null}
        {customTags.slice(0, fitting.custom).map(renderChip)}
      </ControlGroup>
      {hidden.length ? (
        <GeneralPopover
          visible={isOpen}
          onOpenChange={setOpen}
          placement="bottom-end"
          offset={8}
          content={<div className={styles.hiddenTags}>{hidden.map(renderChip)}</div>}
        >
          <IconButton
            Icon={Ellipsis}
            label={`其余 ${hidden.length} 个标签`}
            aria-expanded={isOpen}
            onClick={() => setOpen(!isOpen)}
          />
        </GeneralPopover>
      ) : null}
      {showManageButton ? (
        <>
          {divider}
          {manage}
        </>
      ) : null}
      <div ref={copy} className={styles.copy} aria-hidden inert>
        <div data-width="all">
          <TagBarChip {...choice} tag="all" />
        </div>
        {[...systemTags, ...customTags].map((tag) => (
          <div key={tag.id} data-width={tag.id}>
            {renderChip(tag)}
          </div>
        ))}
        <div data-width="more">
          <IconButton Icon={Ellipsis} label="" />
        </div>
        <div data-width="manage">{manage}</div>
      </div>
    </div>
  );
}
