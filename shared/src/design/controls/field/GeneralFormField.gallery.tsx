import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { GeneralFormField, type GeneralFormFieldProps } from './GeneralFormField';
import { GeneralFormFieldRow } from './GeneralFormFieldRow';
import { GeneralTextInput, type GeneralTextInputProps } from './GeneralTextInput';

function Field({
  text = '',
  input,
  ...frame
}: GeneralFormFieldProps & { text?: string; input?: Partial<GeneralTextInputProps> }) {
  const [value, setValue] = useState(text);
  return (
    <GeneralFormField {...frame}>
      <GeneralTextInput
        value={value}
        onChangeText={setValue}
        hasError={frame.hasError ?? false}
        readOnly={frame.readOnly ?? false}
        {...input}
      />
    </GeneralFormField>
  );
}

export default {
  title: '表单项',
  states: {
    普通: <Field label="联系人" input={{ placeholder: '请输入联系人' }} />,
    必填带说明: <Field label="公司官网" required helperText="用于核实贵司主营产品" text="haichuan.cn" />,
    出错: <Field label="邮箱" required hasError errorText="邮箱格式不正确" text="vera@" />,
    只读: <Field label="所在地" required readOnly text="浙江宁波" />,
    只读为空: <Field label="传真" forceRequiredMark readOnly />,
    随内容增高: (
      <Field
        label="开发信要点"
        text={'交期 25 天，支持小批量试单。\n可提供 FSC 与 BSCI 证书。\n展会期间可到柏林拜访。'}
        input={{ multiline: true, autoGrow: true, minHeight: 36 }}
      />
    ),
    增高前: (
      <Field label="备注" input={{ multiline: true, autoGrow: true, placeholder: '输入后随内容增高' }} />
    ),
    窄处换行: (
      <GeneralFormFieldRow>
        <Field label="姓" text="陈" />
        <Field label="名" text="薇拉" />
      </GeneralFormFieldRow>
    ),
  },
} satisfies GalleryEntry;
