import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { GeneralInput, type GeneralInputProps } from './GeneralInput';

const show = (props: Partial<GeneralInputProps>, text = '') =>
  function Shown() {
    const [value, setValue] = useState(text);
    return <GeneralInput value={value} onChangeText={setValue} {...props} />;
  };
const code = { text: '获取验证码', onPress: () => {} };

export default {
  title: '输入框',
  states: {
    空: show({ label: '公司名称', placeholder: '请输入公司名称' }),
    有内容: show({ label: '公司名称', required: true }, '宁波海川进出口有限公司'),
    手机号: show({ label: '手机号', type: 'phone', placeholder: '请输入手机号' }),
    验证码: show({ label: '验证码', placeholder: '请输入验证码', otpConfig: code }),
    正在发送: show({ label: '验证码', otpConfig: { ...code, text: '发送中', loading: true } }, '2468'),
    等待重发: show({ label: '验证码', otpConfig: { ...code, text: '58 秒后重发', disabled: true } }, '2468'),
    出错: show({ label: '邮箱', showError: true, errorMessage: '邮箱格式不正确' }, 'john@acme'),
    留空自动报错: show({ label: '昵称', required: true, autoError: true, placeholder: '进入后留空试试' }),
    密码: show({ label: '密码', secureTextEntry: true }, '12345678'),
    只读: show({ label: '账号', editable: false }, 'vera@haichuan.cn'),
    居中: show({ center: true, placeholder: '居中', backgroundColor: 'bg_2' }),
    多行计数: show(
      { label: '需求描述', multiline: true, numberOfLines: 3, maxLength: 200 },
      '寻找德国的户外家具进口商，年采购额五十万美元以上。',
    ),
  },
} satisfies GalleryEntry;
