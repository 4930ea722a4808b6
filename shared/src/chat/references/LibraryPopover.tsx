import { useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { GeneralPopover } from '@/design/controls/popover';
import { laterPart } from '@/platform/later-part';

const LibraryPanel = laterPart(async () => (await import('./LibraryPanel')).LibraryPanel);

/** Search box, key hints and distances. */
const AROUND_LIST = 120;
const LEAST_ROOM = 140;

interface Props {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** A file was added to the message, or taken out of it. */
  onPicked: () => void;
  /** The text area, above which the panel opens. */
  children: ReactNode;
}

/** The user's files, opened from the text. */
export function LibraryPopover({ open, onOpenChange, onPicked, children }: Props) {
  const place = useRef<HTMLDivElement>(null);
  const [room, setRoom] = useState(Infinity);
  // In a low window the panel must not cover the text that it was opened from.
  useLayoutEffect(() => {
    const top = place.current?.getBoundingClientRect().top ?? 0;
    if (open && top > 0) setRoom(Math.max(LEAST_ROOM, top - AROUND_LIST));
  }, [open]);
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
        <LibraryPanel open={open} room={room} onPicked={onPicked} onClose={() => onOpenChange(false)} />
      }
    >
      <div ref={place}>{children}</div>
    </GeneralPopover>
  );
}
