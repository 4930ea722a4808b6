import { BookOpen, ChevronsRight, GitBranch } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { outreachHelpAddress } from '../../help-address';
import { FlowNode } from './FlowCard';
import styles from './flow.module.css';

const Connector = ({ above, below }: { above: string; below: string }) => (
  <div className={styles.connector}>
    <span>{above}</span>
    <ChevronsRight size={32} strokeWidth={1.4} aria-hidden />
    {below}
  </div>
);

/** Explains how companies reach an assistant. */
export const OutreachFlowOverview = () => {
  const open = useOpenExternalUrl();
  return (
    <section className={styles.overview} aria-label="流程总览">
      <header>
        <GitBranch size={16} aria-hidden />
        <h3>流程总览</h3>
        <Button size="small" role="link" Icon={BookOpen} onClick={() => open(outreachHelpAddress())}>
          使用帮助
        </Button>
      </header>
      <div className={styles.scroller}>
        <div className={styles.line}>
          <FlowNode title="潜客列表" caption="全部潜客线索" />
          <Connector above="手动移至公海分组" below="筛选" />
          <FlowNode title="公海分组" caption="多个助手共享" tone="brand" picture="group" />
          <Connector above="画像 / 地区 / 产品 / 类型" below="开始工作时分配至" />
          <FlowNode title="触达池" caption="当前助手触达中" tone="pool" picture="person" />
        </div>
      </div>
    </section>
  );
};
