import { getLocalImageSource } from '@/platform/local-image';
import { ONBOARDING_STEPS } from './content';
import { Illustration } from './Illustration';
import { ModuleMap } from './ModuleMap';
import styles from './onboarding.module.css';
import type { OnboardingViewProps } from './props';
import { StartBlock } from './StartBlock';

/** Shown without a knowledge base: explains its use and offers to create one. */
export const OnboardingView = (props: OnboardingViewProps) => (
  <section className={styles.view} data-testid="kb-onboarding" aria-label="建立企业档案">
    <div className={styles.column}>
      <header className={styles.brand}>
        <img src={getLocalImageSource('vostrel/vostrel_220_2x.png').uri} width={32} height={32} alt="澜策" />
        <img src={getLocalImageSource('navigation/title.png').uri} width={59} height={25} alt="" />
        <p>
          <i />
          新企业 · 尚未建立企业知识
        </p>
      </header>
      <div className={styles.hero}>
        <div className={styles.copy}>
          <h1>
            <span>先让澜策认识你们的企业</span> <span>再帮你找客户、制定客户触达策略</span>
          </h1>
          <i />
          <p>
            澜策读取企业官网，整理成可检索的企业知识：产品与品类、买家与市场、核心优势。后续搜客户、跟进、制定客户触达策略，都将基于企业档案信息得到更专业、定制化的结果。
          </p>
          <StartBlock {...props} />
        </div>
        <Illustration />
      </div>
      <ModuleMap {...props} />
      <Bottom />
    </div>
  </section>
);

const Bottom = () => (
  <div className={styles.bottom}>
    <section>
      <h2>为什么先建企业档案</h2>
      <p>目标买家的选择、开发信的开篇、跟进时的提问，都来自企业知识。</p>
      <p>
        第一步只需提供官网地址。官网尚未覆盖的页面，之后可通过企业档案整理流程补充。企业档案越完整，后续输出越具体。
      </p>
    </section>
    <section>
      <h2>整理流程</h2>
      <ol>
        {ONBOARDING_STEPS.map(({ title, detail }, index) => (
          <li key={title}>
            <span aria-hidden>{index + 1}</span>
            <div>
              <strong>{title}</strong>
              <p>{detail}</p>
            </div>
          </li>
        ))}
      </ol>
    </section>
  </div>
);
