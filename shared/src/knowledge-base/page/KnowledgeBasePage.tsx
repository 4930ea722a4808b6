import { useCallback, useState } from 'react';
import { useStore } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { navigation } from '@/routing/navigation';
import { useIsMounted } from '@/platform/use-is-mounted';
import { buildRefusedText } from '../build/labels';
import { KnowledgeBaseProductPage } from '../product/KnowledgeBaseProductPage';
import type { KbOnboardingUpload, KbUploadSelection } from '../upload/types';
import { ctaLabelOf } from '../upload/upload-store';
import { useDropZone } from '../upload/use-drop-zone';
import { useKbUpload } from '../upload/use-kb-upload';
import { usePublishViewState } from '../view/use-publish-view-state';

const openRoute = (path: string) => navigation.navigate(path);

/** The screen for all addresses of the knowledge base except reports. */
export default function KnowledgeBasePage() {
  usePublishViewState();
  const upload = useKbUpload();
  const { selection, step, uploadId, progress, status, error, acceptedCount } = useStore(upload);
  /** The selection for which the menu was opened. A new selection, also a dropped one, closes it. */
  const [menuOpenedFor, setMenuOpenedFor] = useState<KbUploadSelection | null>(null);
  const chooseMenuOpen = menuOpenedFor === selection;
  const { dragging, zone } = useDropZone(upload);
  const pickFiles = useCallback(
    (folder: boolean) => {
      setMenuOpenedFor(null);
      void upload.pick({ folder });
    },
    [upload],
  );

  const isMounted = useIsMounted();
  /** Reports a failure as a toast if the user has left the page. */
  const submit = async () => {
    const isAccepted = await upload.submit();
    const failure = upload.getState().error;
    if (failure && !isMounted()) showGlobalToast(buildRefusedText(failure), 'error');
    return isAccepted;
  };

  // The start page and both dialogs show the same file selection.
  const common = { state: selection, busy: step !== null, progress, status, error };
  const onboarding: KbOnboardingUpload = {
    ...common,
    ctaLabel: ctaLabelOf({ step, uploadId }),
    chooseMenuOpen,
    dragging,
    onToggleChooseMenu: () => setMenuOpenedFor(chooseMenuOpen ? null : selection),
    onChooseFiles: () => pickFiles(false),
    onChooseFolder: () => pickFiles(true),
    onRemove: upload.remove,
    onClear: upload.clear,
    onSubmit: submit,
    onDropZoneRef: zone,
  };
  const dialog = {
    ...common,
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
      uploadDisabled={common.busy}
      refreshKey={acceptedCount}
      onOpenRoute={openRoute}
    />
  );
}
