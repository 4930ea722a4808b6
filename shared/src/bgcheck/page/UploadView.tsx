import { CloudUpload, X } from 'lucide-react';
import { useState, type DragEvent } from 'react';
import { Button, IconButton } from '@/design/controls/button';
import { DialogClose } from '@/design/controls/modal';
import { GeneralInput } from '@/design/controls/input';
import { formatUtcToLocal } from '@/platform/time';
import { CARD_IMAGE_LIMIT, CARD_IMAGE_MAX_MB } from '../cards/card-images';
import { formatQueueHint } from '../rules/queue';
import { countSubmittable, type Sheet } from '../sheet/rows';
import { SheetPreviewTable } from '../sheet/SheetPreviewTable';
import { SHEET_FILE_MAX_MB } from '../sheet/upload-sheet';
import { useChecks, useChecksStore } from '../state/context';
import styles from './source.module.css';

const CARD_DESCRIPTION =
  '名片、聊天截图、公司介绍，或包含客户清单的 Excel / CSV。表格一行对应一家公司，解析后可先核对再提交。';
const CARD_UPLOAD_HINT =
  `JPG / PNG · 一次最多 ${CARD_IMAGE_LIMIT} 张，单张不超过 ${CARD_IMAGE_MAX_MB}MB；` +
  `XLSX / XLS / CSV / TSV 单文件不超过 ${SHEET_FILE_MAX_MB}MB`;

/** Uploads images or a table with companies. */
export function UploadView() {
  const queueHint = useChecks(({ queue }) => formatQueueHint(queue));
  const sheet = useChecks((state) => state.sheet);
  const note = useChecks((state) => state.note);
  const { switchView, setNote } = useChecksStore().getState();
  return (
    <>
      <header className={styles.head}>
        <div>
          <h2>上传文件</h2>
          <p>{CARD_DESCRIPTION}</p>
          <p>{queueHint}</p>
        </div>
        <DialogClose onClick={() => switchView('home')} />
      </header>
      <div className={styles.body}>
        <DropZone />
        {sheet ? <LoadedSheet sheet={sheet} /> : <RecentUploads />}
        <Images />
        <section className={styles.group}>
          <h3>补充说明</h3>
          <GeneralInput
            accessibilityLabel="补充说明"
            multiline
            numberOfLines={3}
            minHeight={76}
            maxLength={500}
            value={note}
            onChangeText={setNote}
            placeholder="如有特殊关注点，请在此说明..."
            fontSize={14}
            paddingVertical={8}
            paddingHorizontal={12}
            borderRadius={8}
            backgroundColor="bg_1"
            borderColor="var(--c-border-surface)"
          />
        </section>
      </div>
    </>
  );
}

/** Focuses the drop zone; by default the dialog would focus the note at the end. */
const focusOnMount = (zone: HTMLElement | null) => zone?.focus({ preventScroll: true });

function DropZone() {
  const { pickUploadFiles, acceptDroppedFiles } = useChecksStore().getState();
  const [dragOver, setDragOver] = useState(false);
  const handleDrag = (over: boolean) => (event: DragEvent) => {
    event.preventDefault();
    setDragOver(over);
  };
  return (
    <button
      type="button"
      className={styles.zone}
      // It opens under the pointer, so that a second click selects the files.
      data-continues-click
      data-over={dragOver || undefined}
      ref={focusOnMount}
      onClick={() => void pickUploadFiles()}
      onDragEnter={handleDrag(true)}
      onDragOver={handleDrag(true)}
      onDragLeave={handleDrag(false)}
      onDrop={(event) => {
        handleDrag(false)(event);
        const files = [...event.dataTransfer.files];
        if (files.length) void acceptDroppedFiles(files);
      }}
    >
      <CloudUpload size={28} strokeWidth={1.6} aria-hidden />
      <strong>拖入图片或表格，或点击选择文件</strong>
      <small>{CARD_UPLOAD_HINT}</small>
    </button>
  );
}

function RecentUploads() {
  const uploads = useChecks((state) => state.uploads);
  const { continueUpload } = useChecksStore().getState();
  if (!uploads.length) return null;
  return (
    <section className={styles.group} aria-label="最近上传">
      <h3>最近上传（24 小时内）</h3>
      {uploads.map(({ upload_id: id, file_name: name, remaining_count: remaining, expires_at: end }) => (
        <div key={id} className={styles.upload}>
          <span>
            <strong title={name}>{name}</strong>
            <small>
              剩余 {remaining} 家 · 有效期至 {formatUtcToLocal(end)}
            </small>
          </span>
          <Button
            tone="quiet"
            size="small"
            aria-label={`继续提交 ${name}`}
            onClick={() => void continueUpload(id)}
          >
            继续提交
          </Button>
        </div>
      ))}
    </section>
  );
}

function LoadedSheet({ sheet }: { sheet: Sheet }) {
  const isBusy = useChecks((state) => state.cardStage !== null);
  const { clearSheet, toggleRow, toggleAllRows, removeRow, updateRow } = useChecksStore().getState();
  const { upload, rows, selected } = sheet;
  const { file_name: name, sheet_name: part, stats, warnings, submit_limit: limit } = upload;
  const count = countSubmittable(rows);
  const others = count - selected.size;
  return (
    <section className={styles.group} aria-label={name}>
      <div className={styles.upload}>
        <span>
          <strong title={name}>{name}</strong>
          <small>
            {part ? `${part} · ` : ''}
            {stats.total} 行 · 可提交 {count} 家
          </small>
          {warnings.length ? <small>{warnings.join('；')}</small> : null}
        </span>
        <Button tone="quiet" size="small" aria-label="移除已上传文件" onClick={clearSheet}>
          移除文件
        </Button>
      </div>
      <p>
        单次最多提交 {limit ?? count} 家 · 已选 {selected.size} 家
        {others > 0 ? ` · 另有 ${others} 家本次未选，提交后可继续` : ''}
      </p>
      <SheetPreviewTable
        key={upload.upload_id}
        rows={rows}
        selected={selected}
        onToggle={toggleRow}
        onToggleAll={toggleAllRows}
        onRemove={removeRow}
        onUpdate={updateRow}
        disabled={isBusy}
      />
    </section>
  );
}

function Images() {
  const images = useChecks((state) => state.images);
  const { removeCardImage, clearCardImages } = useChecksStore().getState();
  if (!images.length) return null;
  return (
    <section className={styles.group} aria-label="已上传的图片">
      <div className={styles.imagesHead}>
        <h3>已上传</h3>
        <span>{images.length} 张</span>
        <Button tone="quiet" size="small" aria-label="清空已上传图片" onClick={clearCardImages}>
          全部删除
        </Button>
      </div>
      <ul className={styles.images}>
        {images.map(({ uri, fileName }) => (
          <li key={uri}>
            <img src={uri} alt="" />
            <IconButton Icon={X} label="移除这张图片" onClick={() => removeCardImage(uri)} />
            <small title={fileName}>{fileName || '图片'}</small>
          </li>
        ))}
      </ul>
    </section>
  );
}
