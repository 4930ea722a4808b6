import { Search, Sparkles, UsersRound } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { openLoginGate } from '@/routing/login-gate';
import styles from './guest.module.css';

const VALUE_ITEMS = [
  {
    Icon: Sparkles,
    title: '描述一次，就会找',
    text: '只需国家、产品、公司类型三项，澜策去全网找匹配的公司和关键联系人。',
  },
  {
    Icon: Search,
    title: '结果沉淀成客群',
    text: '找到的客户自动保存为一个客群，下次「再找一批」不用重新填条件。',
  },
  {
    Icon: UsersRound,
    title: '直接进入获客流程',
    text: '客户同步到潜客管理，可一键加入触达池，交给智能触达继续跟进。',
  },
];

/** Introduces audiences to guests. */
export const AudienceGuestView = () => (
  <section className={styles.view} aria-labelledby="audiences-for-guests">
    <div className={styles.column}>
      <small>
        <Sparkles size={14} aria-hidden />
        AI 获客
      </small>
      <h1 id="audiences-for-guests">说出你想找的客户，澜策帮你去全网找</h1>
      <p>填三项条件就能开始，找完自动保存成客群；结果同步潜客管理，可直接进入触达。</p>
      <ul>
        {VALUE_ITEMS.map(({ Icon, title, text }) => (
          <li key={title}>
            <i>
              <Icon size={18} aria-hidden />
            </i>
            <b>{title}</b>
            <span>{text}</span>
          </li>
        ))}
      </ul>
      <Button tone="primary" onClick={() => openLoginGate()}>
        登录后开始找客
      </Button>
    </div>
  </section>
);
