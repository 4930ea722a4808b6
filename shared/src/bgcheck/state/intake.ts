import { createStoreReading } from '@/core/reading/store-reading';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import type { ComposerAsset } from '@/design/values/attachments';
import { pickFiles } from '@/platform/files';
import { latestRun } from '@/platform/latest-run';
import { getBackgroundCheckUpload, listBackgroundCheckUploads } from '../api';
import { maxRowsPerTask } from '../rules/queue';
import { chooseNextRows, chooseRows, correctRow, isSubmittable } from '../sheet/rows';
import { isSheetFileName, uploadBackgroundCheckSheetFile } from '../sheet/upload-sheet';
import type { BackgroundCheckSheetUpload } from '../types';
import type { Intake, SliceContext, Sheet } from './types';

export const CARD_IMAGE_LIMIT = 16;
export const CARD_IMAGE_MAX_MB = 5;
const CARD_IMAGE_MAX_BYTES = CARD_IMAGE_MAX_MB * 1024 * 1024;
const UPLOAD_PICK_ACCEPT = 'image/jpeg,image/png,.xlsx,.xls,.csv,.tsv';
export const NO_SESSION = '登录状态异常，请刷新后重试';

export const countSubmittable = ({ rows }: Pick<Sheet, 'rows'>): number => rows.filter(isSubmittable).length;

const isBusinessCardImage = ({ type, fileName, uri }: ComposerAsset): boolean =>
  /^image\/(?:jpe?g|png)$/i.test(type ?? '') || /\.(?:jpe?g|png)$/i.test(fileName + uri);

const isSameFile = (one: File, other: File): boolean =>
  one.name === other.name && one.size === other.size && one.lastModified === other.lastModified;

const toImage = (file: File): ComposerAsset => ({
  uri: URL.createObjectURL(file),
  fileName: file.name,
  type: file.type,
  fileSize: file.size,
  file,
});
/** Delayed, since a closing dialog still shows the images. */
const releaseImages = (images: readonly ComposerAsset[]) =>
  setTimeout(() => {
    for (const { uri } of images) URL.revokeObjectURL(uri);
  }, 1000);

/** The companies to check, as typed text, images or a table. */
export function createIntake({ get, set, dependencies }: SliceContext, text: string): Intake {
  /** Started by everything that the user adds. An earlier upload that is still being reopened is then ignored. */
  const startFile = latestRun();
  const addCardImages = (added: readonly ComposerAsset[]) => {
    const { images } = get();
    const accepted: ComposerAsset[] = [];
    const rejected = { tooMany: false, otherKind: false, tooLarge: false };
    for (const image of added) {
      if (images.length + accepted.length >= CARD_IMAGE_LIMIT) {
        rejected.tooMany = true;
        break;
      }
      // The same picture would be paid for twice.
      if ([...images, ...accepted].some((other) => isSameFile(other.file, image.file))) continue;
      if (!isBusinessCardImage(image)) rejected.otherKind = true;
      else if (image.fileSize > CARD_IMAGE_MAX_BYTES) rejected.tooLarge = true;
      else accepted.push(image);
    }
    releaseImages(added.filter((image) => !accepted.includes(image)));
    // Images and a table exclude each other.
    if (accepted.length) {
      startFile();
      set({ images: [...images, ...accepted], sheet: null });
    }
    // One notice, since a second one would replace the first.
    const messages = [
      rejected.tooMany && `单次最多上传 ${CARD_IMAGE_LIMIT} 张名片`,
      rejected.otherKind && '仅支持 JPG / PNG',
      rejected.tooLarge && `单张图片不能超过 ${CARD_IMAGE_MAX_MB}MB`,
    ].filter(Boolean);
    if (messages.length) showGlobalToast(messages.join('；'), 'error');
  };

  const maxRowsOf = (upload: BackgroundCheckSheetUpload) => maxRowsPerTask(upload, get().queue);
  const applySheetUpload = (upload: BackgroundCheckSheetUpload) => {
    const { queue, corrections, choices, removed } = get();
    const excluded = new Set([...(upload.submitted_row_nos ?? []), ...(removed[upload.upload_id] ?? [])]);
    const corrected = corrections[upload.upload_id] ?? {};
    const rows = upload.rows
      .filter((row) => !excluded.has(row.row_no))
      .map((row) => {
        const change = corrected[row.row_no];
        return change ? correctRow(row, change) : row;
      });
    const capacity = queue?.remaining_companies ?? Infinity;
    const choice = choices[upload.upload_id];
    const chosen = rows.filter(({ row_no }) => choice?.includes(row_no)).map(({ row_no }) => row_no);
    // Restores the user's selection, even an empty one, unless all of its rows were submitted elsewhere.
    const selected =
      chosen.length || choice?.length === 0
        ? new Set(chosen)
        : chooseNextRows(rows, upload.submitted_row_nos ?? [], Math.min(maxRowsOf(upload), capacity));
    get().clearCardImages();
    set({ sheet: { upload, rows, selected } });
  };
  const uploadSheet = async (file: File) => {
    if (!dependencies.userId()) return showGlobalToast(NO_SESSION, 'error');
    startFile();
    set({ sheetReading: true });
    const response = await uploadBackgroundCheckSheetFile(file);
    set({ sheetReading: false });
    if (response.error !== undefined) {
      showGlobalErrorNotice(response, { fallback: '文件解析失败，请稍后重试' });
      return;
    }
    applySheetUpload(response.data);
    // The list in which the user finds it again after removing it.
    void get().loadRecentUploads();
    const [warning] = response.data.warnings;
    if (warning) showGlobalToast(warning, 'warning');
  };
  const changeSheet = (change: (sheet: Sheet) => Partial<Sheet>) =>
    set(({ sheet }) => ({ sheet: sheet && { ...sheet, ...change(sheet) } }));
  /** Changes the selection and stores it; otherwise deselected rows would be selected, and charged, after a restart. */
  const changeSelection = (change: (sheet: Sheet) => Partial<Sheet>) => {
    changeSheet(change);
    const { sheet, choices } = get();
    if (sheet) set({ choices: { ...choices, [sheet.upload.upload_id]: [...sheet.selected] } });
  };

  const uploadReading = createStoreReading({
    read: () => listBackgroundCheckUploads(),
    // An edited table may have been uploaded since the request.
    current: () => JSON.stringify([get().corrections, get().choices, get().removed]),
    show(_, answer) {
      if (!answer) return;
      const available = new Set(answer.data.map(({ upload_id }) => upload_id));
      const keepAvailable = <Value>(edits: Readonly<Record<string, Value>>) =>
        Object.fromEntries(Object.entries(edits).filter(([id]) => available.has(id)));
      set(({ corrections, choices, removed }) => ({
        uploads: answer.data,
        corrections: keepAvailable(corrections),
        choices: keepAvailable(choices),
        removed: keepAvailable(removed),
      }));
    },
  });

  return {
    view: 'home',
    text,
    images: [],
    sheet: null,
    corrections: {},
    choices: {},
    removed: {},
    sheetReading: false,
    note: '',
    uploads: [],

    switchView(view) {
      if (view === get().view) return;
      set({ view });
      void get().loadQueue();
      if (view === 'card') void get().loadRecentUploads();
      if (view !== 'prospect') return;
      const { clearSelectedCompanies, refreshCompanies } = dependencies.prospects.getState();
      clearSelectedCompanies();
      void refreshCompanies();
    },
    setText: (value) => set({ text: value }),
    setNote: (note) => set({ note }),

    async pickUploadFiles() {
      const maxFiles = Math.max(1, CARD_IMAGE_LIMIT - get().images.length);
      const picked = await pickFiles({ multiple: true, maxFiles, accept: UPLOAD_PICK_ACCEPT });
      if (!picked.canceled) await get().acceptDroppedFiles(picked.files);
    },
    async acceptDroppedFiles(files) {
      const table = files.find(({ name }) => isSheetFileName(name));
      if (!table) return addCardImages(files.map(toImage));
      if (files.length > 1) showGlobalToast('表格一次只能上传一个文件', 'error');
      await uploadSheet(table);
    },
    removeCardImage(uri) {
      const { images } = get();
      releaseImages(images.filter((image) => image.uri === uri));
      set({ images: images.filter((image) => image.uri !== uri) });
    },
    clearCardImages() {
      releaseImages(get().images);
      set({ images: [] });
    },

    async loadRecentUploads() {
      await uploadReading.restart();
    },
    async continueUpload(id) {
      const isCurrent = startFile();
      const response = await getBackgroundCheckUpload(id);
      if (!isCurrent()) return;
      if (response.error === undefined && response.data.remaining_count > 0)
        return applySheetUpload(response.data);
      if (response.error === undefined) showGlobalToast('这条上传记录已全部提交', 'error');
      else showGlobalErrorNotice(response, { fallback: '上传记录加载失败' });
      await get().loadRecentUploads();
    },
    clearSheet: () => set({ sheet: null }),

    toggleRow: (row) =>
      changeSelection(({ selected }) => {
        const next = new Set(selected);
        if (!next.delete(row)) next.add(row);
        return { selected: next };
      }),
    toggleAllRows: (select) =>
      changeSelection(({ rows, upload }) => ({ selected: chooseRows(rows, select ? maxRowsOf(upload) : 0) })),
    removeRow(row) {
      changeSelection(({ rows, selected }) => ({
        rows: rows.filter(({ row_no }) => row_no !== row),
        selected: new Set([...selected].filter((other) => other !== row)),
      }));
      const id = get().sheet?.upload.upload_id;
      if (id) set(({ removed }) => ({ removed: { ...removed, [id]: [...(removed[id] ?? []), row] } }));
    },
    updateRow(row, change) {
      changeSheet(({ rows }) => ({
        rows: rows.map((other) => (other.row_no === row ? correctRow(other, change) : other)),
      }));
      const id = get().sheet?.upload.upload_id;
      if (id)
        set(({ corrections }) => ({
          corrections: { ...corrections, [id]: { ...corrections[id], [row]: change } },
        }));
    },
  };
}
