import { createStoreReading } from '@/core/reading/store-reading';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { pickFiles } from '@/platform/files';
import { latestRun } from '@/platform/latest-run';
import { getBackgroundCheckUpload, listBackgroundCheckUploads } from '../api';
import { acceptCardImages, CARD_IMAGE_LIMIT, releaseImages, toImage } from '../cards/card-images';
import { maxRowsPerTask } from '../rules/queue';
import { chooseRows, correctRow, openSheet, type Sheet, type SheetEdits } from '../sheet/rows';
import { isSheetFileName, uploadBackgroundCheckSheetFile } from '../sheet/upload-sheet';
import type { BackgroundCheckSheetUpload } from '../types';
import type { Intake, SliceContext } from './types';

const UPLOAD_PICK_ACCEPT = 'image/jpeg,image/png,.xlsx,.xls,.csv,.tsv';
export const NO_SESSION = '登录状态异常，请刷新后重试';

/** The companies to check, as typed text, images or a table. Images and a table exclude each other. */
export function createIntake({ get, set, dependencies }: SliceContext): Intake {
  /** Reopens an earlier upload; cancelled by everything that the user adds meanwhile. */
  const reopening = latestRun();

  const addCardImages = (files: readonly File[]) => {
    const { images } = get();
    const added = files.map(toImage);
    const { accepted, problems } = acceptCardImages(images, added);
    releaseImages(added.filter((image) => !accepted.includes(image)));
    if (accepted.length) {
      reopening.cancel();
      set({ images: [...images, ...accepted], sheet: null });
    }
    // One notice, since a second one would replace the first.
    if (problems.length) showGlobalToast(problems.join('；'), 'error');
  };

  const applySheetUpload = (upload: BackgroundCheckSheetUpload) => {
    const { queue, sheetEdits, clearCardImages } = get();
    const fittingNow = Math.min(maxRowsPerTask(upload, queue), queue?.remaining_companies ?? Infinity);
    clearCardImages();
    set({ sheet: openSheet(upload, sheetEdits[upload.upload_id] ?? {}, fittingNow) });
  };
  const uploadSheet = async (file: File) => {
    if (!dependencies.userId()) return showGlobalToast(NO_SESSION, 'error');
    reopening.cancel();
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

  /** Changes the open table and stores the same change in `sheetEdits`, from which `openSheet` restores it. */
  const editSheet = (
    edit: (sheet: Sheet, edits: SheetEdits) => { sheet: Partial<Sheet>; edits: SheetEdits },
  ) =>
    set(({ sheet, sheetEdits }) => {
      if (!sheet) return {};
      const id = sheet.upload.upload_id;
      const before = sheetEdits[id] ?? {};
      const changed = edit(sheet, before);
      return {
        sheet: { ...sheet, ...changed.sheet },
        sheetEdits: { ...sheetEdits, [id]: { ...before, ...changed.edits } },
      };
    });
  /** Stores the selection too; otherwise deselected rows would be selected, and charged, after a restart. */
  const select = (choose: (sheet: Sheet) => ReadonlySet<number>) =>
    editSheet((sheet) => {
      const selected = choose(sheet);
      return { sheet: { selected }, edits: { chosen: [...selected] } };
    });

  const recentUploads = createStoreReading({
    read: () => listBackgroundCheckUploads(),
    // The answer may lack a table that was uploaded and edited since the request.
    outdatedByChangeOf: () => get().sheetEdits,
    show(_, answer) {
      if (!answer) return;
      const available = new Set(answer.data.map(({ upload_id }) => upload_id));
      set(({ sheetEdits }) => ({
        uploads: answer.data,
        sheetEdits: Object.fromEntries(Object.entries(sheetEdits).filter(([id]) => available.has(id))),
      }));
    },
  });

  return {
    view: 'home',
    text: '',
    images: [],
    sheet: null,
    sheetEdits: {},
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
      if (!table) return addCardImages(files);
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
      await recentUploads.restart();
    },
    async continueUpload(id) {
      const isCurrent = reopening.start();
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
      select(({ selected }) => {
        const next = new Set(selected);
        if (!next.delete(row)) next.add(row);
        return next;
      }),
    toggleAllRows: (isSelected) =>
      select(({ rows, upload }) => chooseRows(rows, isSelected ? maxRowsPerTask(upload, get().queue) : 0)),
    removeRow: (row) =>
      editSheet(({ rows, selected }, { removed = [] }) => {
        const rest = [...selected].filter((other) => other !== row);
        return {
          sheet: { rows: rows.filter(({ row_no }) => row_no !== row), selected: new Set(rest) },
          edits: { chosen: rest, removed: [...removed, row] },
        };
      }),
    updateRow: (row, change) =>
      editSheet(({ rows }, { rows: corrected }) => ({
        sheet: { rows: rows.map((other) => (other.row_no === row ? correctRow(other, change) : other)) },
        edits: { rows: { ...corrected, [row]: change } },
      })),
  };
}
