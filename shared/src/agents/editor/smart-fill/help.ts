export const SMART_FILL_HELP =
  '输入您公司的官网链接、独立站链接或上传产品资料，AI将自动提取您的公司介绍、产品信息等内容，自动进行获客任务配置';
export const SMART_FILL_HELP_WITH_PROFILE =
  '已检测到你的企业档案：可直接点击「智能填写」，也可输入官网或上传资料补充';
