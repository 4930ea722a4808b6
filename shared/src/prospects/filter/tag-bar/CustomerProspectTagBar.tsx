import { Ellipsis, Tag } from 'lucide-react';
import { useMemo, useRef, useState, type ReactNode } from 'react';
import { Button, IconButton } from '@/design/controls/button';
import { ControlGroup } from '@/design/controls/group';
import { GeneralPopover } from '@/design/controls/popover';
import { useIsPhone } from '@/design/theme';
import type { ProspectTag } from '../../data/tag';
import { partitionTags, sortTagsForDisplay } from '../../rules/tags';
import { fitTagBar } from './fit-tag-bar';
import type { TagSelectorProps } from './props';
import styles from './tag-bar.module.css';
import { TagBarChip } from './TagBarChip';
import { useWidths } from './use-widths';

interface CustomerProspectTagBarProps extends TagSelectorProps {
  leadingSlot?: ReactNode;
}

/**
 * The tags in one row, for phones, where it scrolls. In wide layouts, which only the gallery shows, tags that do not
 * fit are in a popover.
 */
export function CustomerProspectTagBar(props: CustomerProspectTagBarProps) {
  const { tags, activeFilterTagId, onSelectFilter, onPressManage, tagCounts, leadingSlot } = props;
  const isPhone = useIsPhone();
  const hasManageButton = (props.showManageButton ?? true) && !isPhone;
  const [isOpen, setOpen] = useState(false);
  const row = useRef<HTMLDivElement>(null);
  const copy = useRef<HTMLDivElement>(null);
  const widthOf = useWidths(row, copy);
  const { systemTags, customTags } = useMemo(() => partitionTags(sortTagsForDisplay(tags)), [tags]);

  /** How many tags of each kind are in the row: on phones all, since it scrolls. */
  const fitting = fitTagBar({
    bar: isPhone ? Infinity : widthOf('bar'),
    leading: leadingSlot ? widthOf('leading') : undefined,
    all: widthOf('all'),
    system: systemTags.map(({ id }) => widthOf(`${id}`)),
    custom: customTags.map(({ id }) => widthOf(`${id}`)),
    more: widthOf('more'),
    manage: hasManageButton ? widthOf('manage') : undefined,
  });
  const hidden = [...systemTags.slice(fitting.system), ...customTags.slice(fitting.custom)];

  const choose = (tagId: number | null) => {
    setOpen(false);
    onSelectFilter(tagId);
  };
  const chip = (tag: ProspectTag) => {
    const isActive = tag.id === activeFilterTagId;
    return (
      <TagBarChip
        key={tag.id}
        tag={tag}
        count={tagCounts && (tagCounts.byTagId.get(tag.id) ?? 0)}
        isActive={isActive}
        onPress={() => choose(isActive ? null : tag.id)}
      />
    );
  };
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
      <ControlGroup label="标签" className={isPhone ? styles.strip : styles.fitted}>
        <TagBarChip
          count={tagCounts?.all ?? null}
          isActive={activeFilterTagId === null}
          onPress={() => choose(null)}
        />
        {systemTags.slice(0, fitting.system).map(chip)}
        {isPhone || (fitting.system && fitting.custom) ? divider : null}
        {customTags.slice(0, fitting.custom).map(chip)}
      </ControlGroup>
      {hidden.length ? (
        <GeneralPopover
          visible={isOpen}
          onOpenChange={setOpen}
          placement="bottom-end"
          offset={8}
          content={<div className={styles.hiddenTags}>{hidden.map(chip)}</div>}
        >
          <IconButton
            Icon={Ellipsis}
            label={`其余 ${hidden.length} 个标签`}
            aria-expanded={isOpen}
            onClick={() => setOpen(!isOpen)}
          />
        </GeneralPopover>
      ) : null}
      {hasManageButton ? (
        <>
          {divider}
          {manage}
        </>
      ) : null}
      {isPhone ? null : (
        // An invisible copy of all parts, to measure their widths.
        <div ref={copy} className={styles.copy} aria-hidden inert>
          <div data-width="all">
            <TagBarChip count={0} isActive />
          </div>
          {[...systemTags, ...customTags].map((tag) => (
            <div key={tag.id} data-width={tag.id}>
              {chip(tag)}
            </div>
          ))}
          <div data-width="more">
            <IconButton Icon={Ellipsis} label="" />
          </div>
          <div data-width="manage">{manage}</div>
        </div>
      )}
    </div>
  );
}
