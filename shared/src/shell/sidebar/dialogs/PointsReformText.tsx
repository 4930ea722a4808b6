/*
 * Renders a fixed text whose line breaks and indents are characters in the strings, so they show
 * only if the paragraph's style preserves white space.
 */
import { serviceWebAddress } from '@/core/web-address';
import { useOpenExternalUrl } from '@/design/controls/external-link/context';
import styles from './dialogs.module.css';

/**
 * Breaks a line inside a numbered point and indents the rest by four spaces, to line up under the
 * point's text.
 */
const INDENT = '\n    ';

/** The announcement of the new points rules, with formatting that the service's plain text lacks. */
export function PointsReformText() {
  const openExternal = useOpenExternalUrl();
  return (
    <p className={styles.reform}>
      {'亲爱的用户，即日起澜策积分体系全新调整。 \n1. 积分正式命名为'}
      <em>小鱼干</em>
      {'。\n2. 积分扣除场景也迎来新的变动：'}
      <b>{`获客、基础企业背调、日常对${INDENT}话、写开发信 `}</b>
      <strong>全部免费，不扣小鱼干！</strong>
      {'仅在'}
      <b>{`${INDENT}查询关键联系人、海关数据`}</b>
      {`会扣除小鱼干。查询前将提前向您${INDENT}确认，告别不可预期的扣费。\n完整积分扣除细则，点击链接查看详情：`}
      <button type="button" onClick={() => openExternal(serviceWebAddress('/pricing'))}>
        查看完整积分细则
      </button>
      {
        '\n我们将持续优化AI服务，助力外贸高效办公。感谢一路相伴，祝您开单连连！\n新用户将获得7天体验会员，享受高级会员权益。\n'
      }
    </p>
  );
}
