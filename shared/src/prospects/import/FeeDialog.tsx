import { useMorePointsText } from '@/credit/use-points-to-spend';
import { GeneralModal } from '@/design/controls/modal';
import { Fact, Facts } from '@/design/screen';
import { formatCount } from '@/platform/format-count';
import type { ProspectImportFee } from './fee';
import styles from './import.module.css';
import { Problem } from './Problem';

interface FeeDialogProps {
  fee: ProspectImportFee;
  isBusy: boolean;
  onConfirm: () => void;
  onClose: () => void;
}

/** Shows effect and price of the import for confirmation. */
export function FeeDialog({ fee, isBusy, onConfirm, onClose }: FeeDialogProps) {
  const topUpText = useMorePointsText();
  return (
    <GeneralModal
      visible
      title="确认导入这批潜客？"
      width={480}
      maxWidth="92%"
      isBusy={isBusy}
      onClose={onClose}
      confirmText={isBusy ? '导入中…' : '确认导入'}
      confirmDisabled={!fee.affordable}
      onConfirm={onConfirm}
      formContent={
        <div className={styles.fee}>
          <p>本批选中 {fee.selected} 家</p>
          <Facts>
            <Fact label="预计新增">{fee.created} 家</Fact>
            <Fact label="预计更新">{fee.filled} 家</Fact>
            <Fact label="预计跳过">{fee.skipped} 家</Fact>
            <Fact label="预计扣费">{fee.points} 小鱼干</Fact>
          </Facts>
          <p>
            {fee.isUnlimited
              ? '小鱼干不限量'
              : `当前余额 ${formatCount(fee.balance)} 小鱼干，结算后约 ${formatCount(fee.after)}`}
          </p>
          <p className={styles.hint}>
            只对新增公司收费，1 家 1 小鱼干；更新和跳过不收费，最终按实际新增结算。
          </p>
          <Problem
            text={
              fee.affordable ? undefined : `余额不够，还差 ${fee.shortage} 小鱼干；先${topUpText}或减少选择。`
            }
          />
        </div>
      }
    />
  );
}
