import { useCallback, useState } from 'react';
import { useStore } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { navigation } from '@/routing/navigation';
import { useStillOpen } from '@/platform/use-still-open';
import { buildRefusedText } from '../build/words';
import { KnowledgeBaseProductPage } from '../product/KnowledgeBaseProductPage';
import type { KbOnboardingUpload, KbUploadSelection } from '../upload/types';
import { ctaLabelOf } from '../upload/upload-store';
import { useDropZone } from '../upload/use-drop-zone';
import { useKbUpload } from '../upload/use-kb-upload';
import { useWindowState } from '../view/use-window-state';

const openRoute = (path: string) => navigation.navigate(path);

/** The screen behind every address of the knowledge base but a report's. */
export default function KnowledgeBasePage() {
  useWindowState();
  const upload = useKbUpload();
  const { selection, step, uploadId, progress, status, error, acceptedCount } = useStore(upload);
  /** The menu belongs to what was chosen when it was opened: it goes with the next files, also with dropped ones. */
  const [menuOf, setMenuOf] = useState<KbUploadSelection | null>(null);
  const chooseMenuOpen = menuOf === selection;
  const { dragging, zone } = useDropZone(upload);
  const choose = useCallback(
    (folder: boolean) => {
      setMenuOf(null);
      void upload.pick({ folder });
    },
    [upload],
  );

  const isHere = useStillOpen();
  /** Whoever waits elsewhere for the first build hears that it has not begun. */
  const submit = async () => {
    const isTaken = await upload.submit();
    const refusal = upload.getState().error;
    if (refusal && !isHere()) showGlobalToast(buildRefusedText(refusal), 'error');
    return isTaken;
  };

  const shown = { state: selection, busy: step !== null, progress, status, error };
  const onboarding: KbOnboardingUpload = {
    ...shown,
    ctaLabel: ctaLabelOf({ step, uploadId }),
    chooseMenuOpen,
    dragging,
    onToggleChooseMenu: () => setMenuOf(chooseMenuOpen ? null : selection),
    onChooseFiles: () => choose(false),
    onChooseFolder: () => choose(true),
    onRemove: upload.remove,
    onClear: upload.clear,
    onSubmit: submit,
    onDropZoneRef: zone,
  };
  const dialog = {
    ...shown,
    dragging,
    onDropZoneRef: zone,
    pick: (folder: boolean) => void upload.pick({ folder, replaces: true }),
    remove: upload.remove,
    clear: upload.clear,
  };
  return (
    <KnowledgeBaseProductPage
      onboardingUpload={onboarding}
      supplementUpload={{ ...dialog, submit: upload.submit }}
      rebuildUpload={{ ...dialog, submit: upload.rebuild, cancel: upload.cancelRebuild }}
      uploadDisabled={shown.busy}
      refreshKey={acceptedCount}
      onOpenRoute={openRoute}
    />
  );
}
