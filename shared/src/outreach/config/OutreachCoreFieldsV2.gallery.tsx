import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { buildDefaultOutreachPromptSlots } from '../model/default-form';
import { Drawer } from './example-form';
import { OutreachCoreFieldsV2 } from './OutreachCoreFieldsV2';
import type { OutreachCoreFieldsV2Props } from './props';

const { schedule } = buildDefaultOutreachPromptSlots();
const nothing = () => undefined;

type Values = Required<
  Pick<
    OutreachCoreFieldsV2Props,
    | 'name'
    | 'avatarUrl'
    | 'emailAccountId'
    | 'targetProfileDescription'
    | 'signature'
    | 'executionMode'
    | 'workdays'
    | 'workHours'
    | 'timezone'
  >
>;

function Fields(props: Partial<OutreachCoreFieldsV2Props>) {
  const [values, setValues] = useState<Values>({
    name: '北美包装采购触达助手',
    avatarUrl: 'outreach_avatar_03',
    emailAccountId: 1,
    targetProfileDescription: '',
    signature: '',
    executionMode: schedule.execution_mode,
    workdays: schedule.workdays,
    workHours: schedule.work_hours,
    timezone: schedule.timezone,
  });
  const set =
    <Name extends keyof typeof values>(name: Name) =>
    (value: (typeof values)[Name]) =>
      setValues((current) => ({ ...current, [name]: value }));
  return (
    <OutreachCoreFieldsV2
      {...values}
      emailOptions={[
        { id: 1, label: 'lin@haichuan.example', status: 'OK' },
        { id: 2, label: 'sales@haichuan.example', status: 'CREDENTIALS' },
      ]}
      onOpenEmailAccounts={nothing}
      onPickSignatureImage={() => Promise.resolve(null)}
      onChangeName={set('name')}
      onChangeAvatar={set('avatarUrl')}
      onChangeEmailAccount={set('emailAccountId')}
      onChangeTargetProfile={set('targetProfileDescription')}
      onChangeSignature={set('signature')}
      onChangeExecutionMode={set('executionMode')}
      onChangeWorkHours={set('workHours')}
      onChangeWorkdays={set('workdays')}
      onChangeTimezone={set('timezone')}
      {...props}
    />
  );
}
const show = (width: number, props: Partial<OutreachCoreFieldsV2Props> = {}) => (
  <Drawer width={width}>
    <Fields {...props} />
  </Drawer>
);

export default {
  title: '触达助手的基本配置',
  wide: true,
  states: {
    抽屉: show(600),
    '很窄，有缺项': show(340, {
      emailAccountId: 2,
      nameError: true,
      emailError: true,
      profileError: true,
      workHoursError: true,
    }),
    快速创建: show(860, { variant: 'quickStartSplit' }),
    '快速创建，很窄': show(480, { variant: 'quickStartSplit', emailAccountId: null, profileError: true }),
    只读: show(600, { readOnly: true }),
  },
} satisfies GalleryEntry;
