/*
 * Lists the components of the kit in their typical states for the design gallery. The default
 * export maps a state's name to its content, and the helpers above it build rows of variants from
 * shared props. Components that are controlled from outside, the top bar and the drawer, get small
 * wrappers that hold their state. Most callbacks are left out or do nothing, since only the look
 * matters here.
 */
import { useState, type ReactNode } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import {
  KB_ICON_NAMES,
  KbBadge,
  KbButton,
  KbCard,
  KbCardHeader,
  KbDrawer,
  KbFilesTopbar,
  KbIcon,
  KbModalError,
  KbModalNote,
  KbNoticeStrip,
  KbPageHead,
  KbSkeletonStack,
  KbStateCard,
  KbStateInline,
  type KbTone,
} from '.';

/**
 * The content reaches React as an array, so elements passed in need a `key`.
 */
const row = (...content: ReactNode[]) => (
  <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8, alignItems: 'center' }}>{content}</div>
);
/**
 * Typed as `KbTone[]`, so a misspelt tone fails to compile; a tone added to the type must still be
 * added here by hand.
 */
const TONES: KbTone[] = ['success', 'warning', 'danger', 'brand', 'neutral'];
/**
 * `as const` keeps the literal names, which the `variant` prop requires.
 */
const VARIANTS = ['primary', 'secondary', 'ghost'] as const;
/**
 * The given props are spread after the defaults, so `label` and `icon` can be replaced, as the
 * state for small buttons does. Passing `variant` would make all three buttons alike.
 */
const buttons = (props: Partial<Parameters<typeof KbButton>[0]>) =>
  row(
    ...VARIANTS.map((variant) => (
      <KbButton key={variant} label="重新构建" icon="refresh" {...{ variant, ...props }} />
    )),
  );
/**
 * A long company name, to show how a card's title copes with little room.
 */
const LONG = '宁波保税区海川国际进出口贸易股份有限公司与德国合资照明工厂';

/**
 * Keeps the query, because the search field would otherwise not show what is typed.
 */
function Topbar({ compact = false }) {
  const [query, setQuery] = useState('');
  return (
    <div style={{ display: 'flex', justifyContent: 'space-between', gap: 16 }}>
      <KbFilesTopbar
        query={query}
        onQueryChange={setQuery}
        onSubmit={() => undefined}
        storageLabel="网盘空间 1.5/5 GB"
        compact={compact}
      />
    </div>
  );
}
/**
 * Starts closed, so that the sheet doesn't cover the gallery until the button is pressed.
 */
function Drawer() {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <KbButton label="查看进度" onPress={() => setOpen(true)} />
      <KbDrawer visible={isOpen} onClose={() => setOpen(false)}>
        <KbPageHead eyebrow="整理进度" title="正在读官网" />
      </KbDrawer>
    </>
  );
}

/**
 * `satisfies` checks the entry's shape without widening its type. The keys of `states` are the
 * captions, so they must differ from each other: a repeated key would replace the earlier state.
 */
export default {
  title: '企业档案：组件',
  wide: true,
  states: {
    页头: (
      <KbPageHead
        eyebrow="企业档案"
        title="让澜策真正认识你的企业"
        subtitle="从官网与资料中整理出的企业知识，用来生成客户画像、寻找买家、撰写开发信。"
        actions={
          <>
            <KbButton label="搜索档案" icon="search" />
            <KbButton label="补充资料/网站" icon="upload" variant="primary" />
          </>
        }
      />
    ),
    按钮: buttons({}),
    '按钮，小': buttons({ small: true, icon: 'arrow-right', iconPosition: 'right', label: '全部档案' }),
    '按钮，不可用': buttons({ disabled: true }),
    '按钮，不可用且无色': buttons({ disabled: true, disabledLook: 'muted' }),
    '按钮，进行中': buttons({ loading: true }),
    标签: row(
      ...TONES.map((tone) => <KbBadge key={tone} label={tone} tone={tone} dot />),
      <KbBadge key="icon" label="已验证" tone="success" icon="check" />,
    ),
    卡片: (
      <KbCard padded>
        <KbCardHeader
          title={LONG}
          subtitle="按业务主题整理，和官网结构不必一致"
          actions={<KbButton label="浏览知识目录" variant="ghost" small />}
        />
      </KbCard>
    ),
    提示条: <KbNoticeStrip text="出了点问题：企业档案读取失败" action={<KbButton label="重试" small />} />,
    '提示条，其他': <KbNoticeStrip text="进度会一直保留，刷新也不会中断。" tone="neutral" />,
    代替内容: (
      <KbStateCard
        icon="book"
        title="还没有采集到资料"
        description="完成一次建立企业档案后，官网与资料会被整理成知识页面。"
        actions={<KbButton label="补充资料" />}
      />
    ),
    '代替内容，失败': <KbStateCard tone="danger" icon="alert" title="搜索没有完成" />,
    卡片里代替内容: (
      <KbStateInline title="还没有整理记录" description="第一次整理完成后，这里会显示时间和结果。" />
    ),
    对话框里: (
      <>
        <KbModalNote>添加站点只登记；点「开始补充」才会按站分配页数抓取。</KbModalNote>
        <br />
        <KbModalError text="这个网址打不开，检查一下是否可访问" />
      </>
    ),
    正在加载的文字: <KbSkeletonStack />,
    文件页顶栏: <Topbar />,
    '文件页顶栏，窄': <Topbar compact />,
    抽屉: <Drawer />,
    图标: row(...KB_ICON_NAMES.map((name) => <KbIcon key={name} name={name} />)),
  },
} satisfies GalleryEntry;
