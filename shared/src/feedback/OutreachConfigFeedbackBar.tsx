import { useState } from 'react';
import { InlineFeedbackPrompt } from './InlineFeedbackPrompt';

/** Asks whether the configuration generated from the knowledge base fits. */
export function OutreachConfigFeedbackBar() {
  // Reported once a day, also if the form stays open past midnight.
  const [day] = useState(() => new Date().toISOString().slice(0, 10));
  return (
    <InlineFeedbackPrompt
      scene="outreach_config"
      source="outreach_config"
      question="企业档案生成的这套配置，贴合你的产品和客户吗？"
      dedupeKey={`outreach_config_${day}`}
      requireKbReady
      context={{ surface: 'outreach_config', kb_config_applied: true }}
      options={[
        { key: 'fit', label: '很贴合', rating: 5, tags: ['config_fit'] },
        { key: 'usable', label: '基本可用', rating: 3, tags: ['config_ok'] },
        { key: 'rework', label: '需要大改', rating: 1, tags: ['config_rework'] },
      ]}
      followUpKeys={['rework']}
      followUpTags={[
        { label: '产品卖点不准', value: 'selling_point_wrong' },
        { label: '客户画像不符', value: 'icp_mismatch' },
        { label: '邮件模板不适用', value: 'template_mismatch' },
        { label: '事实信息有误', value: 'fact_error' },
        { label: '其他', value: 'other' },
      ]}
      followUpPlaceholder="哪里不像你们的业务？"
    />
  );
}
