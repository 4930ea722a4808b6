import { navigation } from '@/routing/navigation';
import { KbIcon } from '../kit';
import { MODULE_NODES } from './content';
import styles from './module-map.module.css';

const BRANCH_POSITIONS = [1 / 6, 1 / 2, 5 / 6];

/** The lines from the knowledge base to the modules that use it. */
const ModuleBranch = () => (
  <svg className={styles.branch} aria-hidden>
    <line x1="50%" x2="50%" y1="0" y2="11" />
    <line
      x1={`${(BRANCH_POSITIONS[0] ?? 0) * 100}%`}
      x2={`${(BRANCH_POSITIONS[2] ?? 0) * 100}%`}
      y1="11"
      y2="11"
    />
    {BRANCH_POSITIONS.map((position) => {
      const x = `${position * 100}%`;
      return (
        <g key={position}>
          <line x1={x} x2={x} y1="11" y2="16" />
          <circle cx={x} cy="16" r="5.5" opacity="0.18" />
          <circle cx={x} cy="16" r="2.5" />
        </g>
      );
    })}
  </svg>
);

export const ModuleMap = ({ onOpenRoute = (path) => navigation.navigate(path) }: Props) => (
  <section className={styles.map}>
    <h2 className={styles.title}>四个模块共用一份企业知识</h2>
    <div className={styles.root}>
      <KbIcon name="book" />
      <strong>企业档案</strong>
      <p>把官网和企业资料整理成可检索的企业知识，并生成公司画像、理想客户画像、触达策略三份档案。</p>
      <small>解决：企业信息集中在少数业务人员，人员交接时需要重新梳理。</small>
    </div>
    <ModuleBranch />
    <div className={styles.modules}>
      {MODULE_NODES.map(({ icon, name, what, problem, route, label }) => (
        <button
          key={route}
          type="button"
          aria-label={label}
          data-testid={`kb-onboarding-module-${route.slice(1)}`}
          onClick={() => onOpenRoute(route)}
        >
          <KbIcon name={icon} />
          <strong>{name}</strong>
          <span>{what}</span>
          <small>{problem}</small>
        </button>
      ))}
    </div>
  </section>
);
interface Props {
  onOpenRoute?: (path: string) => void;
}
