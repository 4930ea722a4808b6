import { Info } from 'lucide-react';
import { Hint } from './Hint';

export const SignatureHint = () => (
  <Hint>
    <Info size={13} aria-hidden /> 所有邮件使用统一签名，无需重复填写。此修改会实时同步到其他邮件模板中。
  </Hint>
);
