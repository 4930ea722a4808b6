import type { ProspectImportCommitPreview, ProspectImportCommitResult } from '../data/import-job';

/** Price and result of an import, as numbers and texts. */

export interface ProspectImportFee {
  selected: number;
  created: number;
  filled: number;
  skipped: number;
  points: number;
  balance: number;
  /** Missing points. */
  shortage: number;
  /** Balance after the import. */
  after: number;
  affordable: boolean;
  /** The account has unlimited points, whatever the balance is. */
  isUnlimited: boolean;
}

const atLeastZero = (count: number | null | undefined): number => Math.max(count ?? 0, 0);

/** One point per new company, unless the service returns another price. */
export function importFeeSummary(
  preview: ProspectImportCommitPreview,
  selected: number,
  isUnlimited = false,
): ProspectImportFee {
  const created = atLeastZero(preview.created);
  const points = atLeastZero(preview.points ?? created);
  const balance = atLeastZero(preview.balance);
  const shortage = isUnlimited ? 0 : Math.max(points - balance, 0);
  return {
    selected,
    created,
    filled: atLeastZero(preview.filled),
    skipped: atLeastZero(preview.skipped),
    points,
    balance,
    shortage,
    after: Math.max(balance - points, 0),
    affordable: preview.affordable !== false && shortage === 0,
    isUnlimited,
  };
}

const importClassificationText = ({
  created = 0,
  filled = 0,
  skipped = 0,
}: ProspectImportCommitResult): string => `新增 ${created} · 更新 ${filled} · 跳过 ${skipped}`;

export function importBatchResultText(result: ProspectImportCommitResult): string {
  const { charged } = result;
  const summary = importClassificationText(result);
  return typeof charged === 'number' ? `${summary} · 本次扣 ${charged} 小鱼干` : summary;
}

/** Describes what is left to import, or why companies were skipped. */
export function afterImportHint(result: ProspectImportCommitResult, remaining: number | null): string {
  if (remaining === 0 || result.all_imported) return '这个任务的公司已经全部导入，可以随时回来查看。';
  return remaining === null
    ? '跳过可能包含重复且无可补充、同事已占用或无有效公司名的记录。'
    : `这个任务还剩 ${remaining} 家没导入，可以继续勾选后提交；已导入的不会再选、也不会重复扣费。`;
}
