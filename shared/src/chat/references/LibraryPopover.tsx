import { useRef, useState, type ReactNode } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { GeneralPopover } from '@/design/controls/popover';
import { laterPart } from '@/platform/later-part';

const LibraryPanel = laterPart(async () => (await import('./LibraryPanel')).LibraryPanel);

/** Search box, key hints and distances, and the title bar above. */
const AROUND_LIST = 140;
const LEAST_ROOM = 120;

interface Props {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** A file was added to the message, or taken out of it. */
  onPicked: () => void;
  /** The composer with all that goes along: a file that has just been picked is seen in it. */
  children: ReactNode;
}

/** The user's files, opened from the text. */
export function LibraryPopover({ open, onOpenChange, onPicked, children }: Props) {
  const place = useRef<HTMLDivElement>(null);
  const [room, setRoom] = useState(Infinity);
  // In a low window the panel must not cover what it was opened from, which grows with each file.
  const measure = () => {
    const top = place.current?.getBoundingClientRect().top ?? 0;
    if (top > 0) setRoom(Math.max(LEAST_ROOM, top - AROUND_LIST));
  };
  useOnLayout(place, open ? measure : undefined);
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
