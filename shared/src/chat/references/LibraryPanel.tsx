import { ROUTES } from '@/design/values/routes';
import { navigation } from '@/routing/navigation';
import { SlashFilePanel } from './SlashFilePanel';
import { useSlashPanel } from './use-slash-panel';

const SLASH_LIST_MAX_HEIGHT = 360;

interface Props {
  open: boolean;
  /** Available height for the list, in px. */
  availableHeight: number;
  /** Called when a file was added to the message or removed from it. */
  onPicked: () => void;
  onClose: () => void;
}

/** Lists the library's files; picked ones are referenced by the next message. */
export function LibraryPanel({ open, availableHeight, onPicked, onClose }: Props) {
  const { pick, ...library } = useSlashPanel(open);
  return (
    <SlashFilePanel
      {...library}
      open={open}
      maxHeight={Math.min(availableHeight, SLASH_LIST_MAX_HEIGHT)}
      onPick={(entry) => {
        if (pick(entry)) onPicked();
      }}
      onClose={onClose}
      onOpenFilePage={() => {
        onClose();
        navigation.navigate(ROUTES.KNOWLEDGE_BASE_FILES);
      }}
    />
  );
}
