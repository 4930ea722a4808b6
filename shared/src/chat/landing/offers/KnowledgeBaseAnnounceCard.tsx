import { MemberGiftAnnounceCard } from '../gift/AnnounceCard';

const KNOWLEDGE_BASE_ANNOUNCEMENT_DESCRIPTIONS = [
  '只需提供官网链接或上传产品资料，AI 就能自动沉淀你的企业优势与核心卖点。',
  '不论是精准获客，还是智能触达，都基于你的企业档案数据展开。',
  '\u00a0',
  '🎁 新功能上线福利，【企业档案】限时免费开放！',
];

export const KnowledgeBaseAnnounceCard = (actions: { onPrimary: () => void; onClose: () => void }) => (
  <MemberGiftAnnounceCard
    {...actions}
    coverImageName="credit/knowledge_base_notification.png"
    coverPosition="bottom"
    title="【企业档案】重磅上线，让澜策真正懂你的企业"
    descriptionLines={KNOWLEDGE_BASE_ANNOUNCEMENT_DESCRIPTIONS}
    primaryLabel="立即开启企业档案"
  />
);
