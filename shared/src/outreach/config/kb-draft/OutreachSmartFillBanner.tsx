import { MessageCircleMore } from 'lucide-react';
import { AiGlowButton } from '../../parts/AiGlowButton';
import styles from './kb-draft.module.css';

const OPTIMIZE = {
  title: '用企业档案优化配置',
  description: '按企业档案里的产品和客户，重挑渠道、收紧潜客筛选，优化邮件模板，突出企业优势。',
  button: '开始优化',
};
const CREATE = {
  title: '用企业档案一键填好配置',
  description: '根据企业档案里的产品、客户画像和企业优势，自动帮你把下面几步填写好。',
  button: '一键填写',
};

interface OutreachSmartFillBannerProps {
  onPress: () => void;
  loading: boolean;
  variant: 'create' | 'optimize';
}

/** Offers to fill the form from the knowledge base. */
export const OutreachSmartFillBanner = ({ onPress, loading, variant }: OutreachSmartFillBannerProps) => {
  const { title, description, button } = variant === 'create' ? CREATE : OPTIMIZE;
  return (
    <section className={styles.banner} aria-label={title}>
      <div>
        <div>
          <strong>
            <MessageCircleMore size={16} aria-hidden />
            {title}
          </strong>
          <p>{description}</p>
        </div>
        <AiGlowButton label={loading ? '生成中…' : button} disabled={loading} onPress={onPress} />
      </div>
    </section>
  );
};
