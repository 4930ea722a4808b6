/*
 * Shows a company's detail view for the gallery, both inside a side sheet that a button opens and
 * in fixed frames beside the empty, loading and failed states. The content is picked from the
 * example companies by position. In the sheet, one close function serves both the sheet itself and
 * the button in the head of the detail.
 */
import { Quote, UserSearch } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '../controls/button';
import { EmptyNotice, LoadFailure, LoadingComponent } from '../controls/loading';
import { GeneralSideSheet } from '../controls/sheet';
import type { GalleryEntry } from '../gallery-entry';
import { opener } from '../gallery-opener';
import { Detail, DetailHead, Fact, Facts, Section } from './Detail';
import { COMPANIES } from './example-companies';
import { FigureStrip } from './FigureStrip';

/**
 * `at` is a position in `COMPANIES`, not a company's id.
 */
const Company = ({ at: index, onClose }: { at: number; onClose?: () => void }) => {
  // A position outside the list gives undefined, and then nothing is rendered.
  const company = COMPANIES[index];
  if (!company) return null;
  const { name, place, industry, imports, worth, contact } = company;
  // `imports` goes to the strip as a number and is formatted there, while `worth` is already a
  // string and is shown as it stands. A company with an empty contact gets no contact line, since
  // `Fact` renders nothing for an empty value.
  return (
    <Detail>
      <DetailHead
        name={name}
        second={`${place} · ${industry}`}
        isCompany
        actions={
          <>
            <Button size="small" Icon={Quote}>
              引用到对话
            </Button>
            <Button size="small" Icon={UserSearch}>
              查找联系人
            </Button>
          </>
        }
        {...(onClose ? { onClose } : {})}
      />
      <FigureStrip
        figures={[
          { label: '进口记录', value: imports, unit: '条' },
          { label: '金额', value: worth.toLocaleString('en'), unit: '美元' },
        ]}
      />
      <Section title="公司概况">
        <Facts>
          <Fact label="所在地">{place}</Fact>
          <Fact label="行业">{industry}</Fact>
          <Fact label="公司电话">+49 40 5550 118</Fact>
          <Fact label="联系人">{contact}</Fact>
        </Facts>
      </Section>
      <Section title="海关贸易记录" count={imports}>
        <Facts>
          <Fact label="最近一次">2026-11-30，LED 吸顶灯 1,200 件</Fact>
        </Facts>
      </Section>
    </Detail>
  );
};
/**
 * The fixed height gives the detail an edge to scroll against and the notices an area to fill, as
 * a sheet or panel would.
 */
const framed = (content: ReactNode) => (
  <div style={{ height: 460, border: '1px solid var(--c-border-1)' }}>{content}</div>
);

export default {
  title: '详情抽屉',
  wide: 'half',
  states: {
    打开: opener('打开详情', (visible, close) => (
      <GeneralSideSheet visible={visible} onClose={close} width={480} accessibilityLabel="公司详情">
        <Company at={0} onClose={close} />
      </GeneralSideSheet>
    )),
    内容: framed(<Company at={0} onClose={() => {}} />),
    很长的名称: framed(<Company at={2} onClose={() => {}} />),
    空: framed(<EmptyNotice text="未找到该公司" />),
    加载中: framed(<LoadingComponent isModal={false} displayText="公司资料加载中..." />),
    加载失败: framed(<LoadFailure fills text="公司资料加载失败" onRetry={() => {}} />),
  },
} satisfies GalleryEntry;
