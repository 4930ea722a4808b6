import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import type { ComposerAsset } from '@/design/values/attachments';
import { pickFiles } from '@/platform/files';
import { latestRun } from '@/platform/latest-run';
import { getBackgroundCheckUpload, listBackgroundCheckUploads } from '../api';
import { mostRowsAtOnce } from '../rules/queue';
import { chooseNextRows, chooseRows, correctRow, isSubmittable } from '../sheet/rows';
import { isSheetFileName, uploadBackgroundCheckSheetFile } from '../sheet/upload-sheet';
import type { BackgroundCheckSheetUpload } from '../types';
import type { Intake, Part, Sheet } from './types';

export const CARD_IMAGE_LIMIT = 16;
export const CARD_IMAGE_MAX_MB = 5;
const CARD_IMAGE_MAX_BYTES = CARD_IMAGE_MAX_MB * 1024 * 1024;
const UPLOAD_PICK_ACCEPT = 'image/jpeg,image/png,.xlsx,.xls,.csv,.tsv';
export const NO_SESSION = '登录状态异常，请刷新后重试';

export const canBeSubmitted = ({ rows }: Pick<Sheet, 'rows'>): number => rows.filter(isSubmittable).length;

const isBusinessCardImage = ({ type, fileName, uri }: ComposerAsset): boolean =>
  /^image\/(?:jpe?g|png)$/i.test(type ?? '') || /\.(?:jpe?g|png)$/i.test(fileName + uri);

const toImage = (file: File): ComposerAsset => ({
  uri: URL.createObjectURL(file),
  fileName: file.name,
  type: file.type,
  fileSize: file.size,
  file,
});
/** A dialog that is just closing still shows them. */
const release = (images: readonly ComposerAsset[]) =>
  setTimeout(() => {
    for (const { uri } of images) URL.revokeObjectURL(uri);
  }, 1000);

/** What the user brings to have checked: typed lines, pictures or a table. */
export function createIntake({ get, set, around }: Part, text: string): Intake {
  /** What was brought last counts: a table that comes later takes no other's place. */
  const nextBrought = latestRun();
  const addCardImages = (added: readonly ComposerAsset[]) => {
    const { images } = get();
    const accepted: ComposerAsset[] = [];
    const refused = { tooMany: false, otherKind: false, tooLarge: false };
    for (const image of added) {
      if (images.length + accepted.length >= CARD_IMAGE_LIMIT) {
        refused.tooMany = true;
        break;
      }
      if (!isBusinessCardImage(image)) refused.otherKind = true;
      else if (image.fileSize > CARD_IMAGE_MAX_BYTES) refused.tooLarge = true;
      else accepted.push(image);
    }
    release(added.filter((image) => !accepted.includes(image)));
    // Pictures and a table are never held together.
    if (accepted.length) {
      nextBrought();
      set({ images: [...images, ...accepted], sheet: null });
    }
    // One notice at a time is shown: the last would hide the others.
    const complaints = [
      refused.tooMany && `单次最多上传 ${CARD_IMAGE_LIMIT} 张名片`,
      refused.otherKind && '仅支持 JPG / PNG',
      refused.tooLarge && `单张图片不能超过 ${CARD_IMAGE_MAX_MB}MB`,
    ].filter(Boolean);
    if (complaints.length) showGlobalToast(complaints.join('；'), 'error');
  };

  const mostAtOnce = (upload: BackgroundCheckSheetUpload) => mostRowsAtOnce(upload, get().queue);
  const applySheetUpload = (upload: BackgroundCheckSheetUpload) => {
    const { queue, corrections, choices, removed } = get();
    const gone = new Set([...(upload.submitted_row_nos ?? []), ...(removed[upload.upload_id] ?? [])]);
    const corrected = corrections[upload.upload_id] ?? {};
    const rows = upload.rows
      .filter((row) => !gone.has(row.row_no))
      .map((row) => {
        const change = corrected[row.row_no];
        return change ? correctRow(row, change) : row;
      });
    const room = queue?.remaining_companies ?? Infinity;
    const choice = choices[upload.upload_id];
    const own = rows.filter(({ row_no }) => choice?.includes(row_no)).map(({ row_no }) => row_no);
    // Of a choice whose rows were all submitted elsewhere nothing is left; an empty one stands.
    const selected =
      own.length || choice?.length === 0
        ? new Set(own)
        : chooseNextRows(rows, upload.submitted_row_nos ?? [], Math.min(mostAtOnce(upload), room));
    get().clearCardImages();
    set({ sheet: { upload, rows, selected } });
  };
  const uploadSheet = async (file: File) => {
    if (!around.userId()) return showGlobalToast(NO_SESSION, 'error');
    nextBrought();
    set({ sheetReading: true });
    const answer = await uploadBackgroundCheckSheetFile(file);
    set({ sheetReading: false });
    if (answer.error !== undefined) {
      showGlobalErrorNotice(answer, { fallback: '文件解析失败，请稍后重试' });
      return;
    }
    applySheetUpload(answer.data);
    const [warning] = answer.data.warnings;
    if (warning) showGlobalToast(warning, 'warning');
  };
  const changeSheet = (change: (sheet: Sheet) => Partial<Sheet>) =>
    set(({ sheet }) => ({ sheet: sheet && { ...sheet, ...change(sheet) } }));
  /** Rows that were left out would be paid for if they were chosen again after another screen or a restart. */
  const choose = (change: (sheet: Sheet) => Partial<Sheet>) => {
    changeSheet(change);
    const { sheet, choices } = get();
    if (sheet) set({ choices: { ...choices, [sheet.upload.upload_id]: [...sheet.selected] } });
  };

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
      const { clearSelectedCompanies, refreshCompanies } = around.prospects.getState();
      clearSelectedCompanies();
      void refreshCompanies();
    },
    setText: (typed) => set({ text: typed }),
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
      release(images.filter((image) => image.uri === uri));
      set({ images: images.filter((image) => image.uri !== uri) });
    },
    clearCardImages() {
      release(get().images);
      set({ images: [] });
    },

    async loadRecentUploads() {
      const { data, error } = await listBackgroundCheckUploads();
      if (error !== undefined) return;
      const offered = new Set(data.map(({ upload_id }) => upload_id));
      const offeredOf = <Value>(all: Readonly<Record<string, Value>>) =>
        Object.fromEntries(Object.entries(all).filter(([id]) => offered.has(id)));
      set(({ corrections, choices, removed }) => ({
        uploads: data,
        corrections: offeredOf(corrections),
        choices: offeredOf(choices),
        removed: offeredOf(removed),
      }));
    },
    async continueUpload(id) {
      const isCurrent = nextBrought();
      const answer = await getBackgroundCheckUpload(id);
      if (!isCurrent()) return;
      if (answer.error === undefined && answer.data.remaining_count > 0) return applySheetUpload(answer.data);
      if (answer.error === undefined) showGlobalToast('这条上传记录已全部提交', 'error');
      else showGlobalErrorNotice(answer, { fallback: '上传记录加载失败' });
      await get().loadRecentUploads();
    },
    clearSheet: () => set({ sheet: null }),

    toggleRow: (row) =>
      choose(({ selected }) => {
        const now = new Set(selected);
        if (!now.delete(row)) now.add(row);
        return { selected: now };
      }),
    toggleAllRows: (select) =>
      choose(({ rows, upload }) => ({ selected: chooseRows(rows, select ? mostAtOnce(upload) : 0) })),
    removeRow(row) {
      choose(({ rows, selected }) => ({
        rows: rows.filter(({ row_no }) => row_no !== row),
        selected: new Set([...selected].filter((other) => other !== row)),
      }));
      const id = get().sheet?.upload.upload_id;
      if (id) set(({ removed }) => ({ removed: { ...removed, [id]: [...(removed[id] ?? []), row] } }));
    },
    updateRow(row, change) {
      changeSheet(({ rows }) => ({
        rows: rows.map((one) => (one.row_no === row ? correctRow(one, change) : one)),
      }));
      const id = get().sheet?.upload.upload_id;
      if (id)
        set(({ corrections }) => ({
          corrections: { ...corrections, [id]: { ...corrections[id], [row]: change } },
        }));
    },
  };
}
