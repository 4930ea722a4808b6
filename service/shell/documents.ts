/** Legal and help texts by their key. */
const TITLES: Record<string, string> = {
  TERMS: '用户协议',
  PRIVACY: '隐私政策',
  ALGO: '算法公示',
  PAID_AGGREMENT: '付费服务协议',
  COMPLAINT_GUIDELINES: '投诉指引',
};

export function documentText(key: string): string | undefined {
  const title = TITLES[key];
  return (
    title &&
    `# ${title}

欢迎使用澜策。本页说明${title}的主要内容，请在使用前阅读。

## 一、适用范围

本文适用于澜策桌面客户端、网页端与移动端提供的全部服务。

## 二、你的权利

- 随时查看、更正和导出你的资料
- 随时注销账号，注销后资料将被删除
- 对服务提出意见或投诉，我们会在 15 个工作日内答复

## 三、联系我们

邮箱：support@lance.example`
  );
}
