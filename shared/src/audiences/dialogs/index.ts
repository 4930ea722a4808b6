export { AgentRunConfirmModal, type AgentRunConfirmProps } from './AgentRunConfirmModal';
export { AudienceAutoRunModal } from './AudienceAutoRunModal';
export { AudienceConditionDrawer } from './AudienceConditionDrawer';
