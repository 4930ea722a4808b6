import { Copy, Link, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { useReading } from '@/core/reading';
import { IconButton } from '@/design/controls/button';
import { EmptyNotice } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { Loaded, RowList } from '@/design/screen';
import { useIsPhone, useToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import { readUtc } from '@/platform/time';
import { getSharingGroups, type SharingGroup } from './api';
import { buildShareLink } from './share-link';
import styles from './shared-links.module.css';
import { useSharingContext } from './store';

/** The dialog with the user's shared links, to open, copy or delete them. */
export function SharingModal({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) {
  const onPhone = useIsPhone();
  const shares = useReading(isOpen ? ['own shares'] : null, getSharingGroups);
  const [deleting, setDeleting] = useState<SharingGroup | null>(null);
  return (
    <>
      <GeneralModal
        visible={isOpen}
        onClose={onClose}
        title="我共享的链接"
        width={650}
        fromBottom={onPhone}
        showButton={false}
        formContent={
          <div className={styles.links} data-phone={onPhone || undefined}>
            <Loaded reading={shares} name="共享链接" empty={<EmptyNotice text="暂无共享链接" />}>
              {(groups) => (
                <RowList label="共享链接">
                  {groups.map((group) => (
                    <SharedLink key={group.id} group={group} onDelete={() => setDeleting(group)} />
                  ))}
                </RowList>
              )}
            </Loaded>
          </div>
        }
      />
      {isOpen && deleting ? (
        <DeleteLinkDialog
          key={deleting.id}
          id={deleting.id}
          // A cancelled deletion that still completes must not close the dialog for another link.
          onClose={() => setDeleting((current) => (current === deleting ? null : current))}
          onDeleted={() => shares.change((groups) => groups.filter(({ id }) => id !== deleting.id))}
        />
      ) : null}
    </>
  );
}

function sharedOn(time: string): string {
  const day = readUtc(time);
  return day ? `共享于 ${day.getFullYear()}年${day.getMonth() + 1}月${day.getDate()}日` : '';
}

function SharedLink({ group, onDelete }: { group: SharingGroup; onDelete: () => void }) {
  const toast = useToast();
  const link = buildShareLink(group.meta?.hash);
  const open = () => {
    if (link) window.open(link, '_blank', 'noopener,noreferrer');
    else toast.error('分享链接无效');
  };
  async function copy(): Promise<void> {
    if (!link) return toast.error('分享链接无效');
    const isCopied = await copyTextCrossPlatform(link).catch(() => false);
    if (isCopied) toast.success('分享链接已复制');
    else toast.error('复制失败');
  }
  const name = group.name || 'Untitled sharing';
  return (
    <li className={styles.row}>
      <button type="button" className={styles.open} title={name} data-sw-ring="inset" onClick={open}>
        <Link size={16} aria-hidden />
        <span className={styles.name}>{name}</span>
        <span className={styles.date}>{sharedOn(group.created_at)}</span>
      </button>
      <IconButton Icon={Copy} label="复制链接" onClick={() => void copy()} />
      <IconButton Icon={Trash2} label="删除链接" className={styles.delete} onClick={onDelete} />
    </li>
  );
}

interface DeleteLinkDialogProps {
  id: number;
  onClose: () => void;
  onDeleted: () => void;
}

function DeleteLinkDialog({ id, onClose, onDeleted }: DeleteLinkDialogProps) {
  const deleteSharing = useSharingContext((state) => state.deleteSharing);
  const toast = useToast();
  const [isBusy, setBusy] = useState(false);
  async function confirm(): Promise<void> {
    setBusy(true);
    const isDeleted = await deleteSharing(id);
    setBusy(false);
    if (!isDeleted) return toast.error('删除失败');
    toast.success('分享链接已删除');
    onDeleted();
    onClose();
  }
  return (
    <GeneralModal
      visible
      onClose={onClose}
      title="永久删除共享链接"
      description="删除后，该共享链接将不可恢复。确认删除吗？"
      confirmButtonColor="var(--c-red-dark)"
      confirmDisabled={isBusy}
      onConfirm={confirm}
    />
  );
}
