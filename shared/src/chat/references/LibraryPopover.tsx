import { useRef, useState, type ReactNode } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { GeneralPopover } from '@/design/controls/popover';
import { laterPart } from '@/platform/later-part';

const LibraryPanel = laterPart(async () => (await import('./LibraryPanel')).LibraryPanel);

/** Height of the search box, key hints, margins and title bar, in px. */
const RESERVED_HEIGHT = 140;
const MIN_HEIGHT = 120;

interface Props {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** Called when a file was added to the message or removed from it. */
  onPicked: () => void;
  /** The composer, including the picked files. */
  children: ReactNode;
}

/** Popover above the composer that lists the user's library files. */
export function LibraryPopover({ open, onOpenChange, onPicked, children }: Props) {
  const anchor = useRef<HTMLDivElement>(null);
  const [availableHeight, setAvailableHeight] = useState(Infinity);
  // The panel must not cover the composer, which grows with each picked file.
  const measure = () => {
    const top = anchor.current?.getBoundingClientRect().top ?? 0;
    if (top > 0) setAvailableHeight(Math.max(MIN_HEIGHT, top - RESERVED_HEIGHT));
  };
  useOnLayout(anchor, open ? measure : undefined);
  return (
    <GeneralPopover
      visible={open}
      onOpenChange={onOpenChange}
      placement="top-start"
      offset={8}
      allowFlip={false}
      matchTriggerWidth
      matchTriggerMinWidth={320}
      contentStyle={{ maxWidth: 560 }}
      triggerStyle={{ width: '100%' }}
      content={
        <LibraryPanel
          open={open}
          availableHeight={availableHeight}
          onPicked={onPicked}
          onClose={() => onOpenChange(false)}
        />
      }
    >
      <div ref={anchor}>{children}</div>
    </GeneralPopover>
  );
}
