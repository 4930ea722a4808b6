import { useState, type ComponentType, type ReactNode } from 'react';
import { formatTendataAmount } from '@/design/values/customs-record';
import { Pager } from '../Pager';
import { getPageRows } from '../pages';
import {
  getBasicInfoRows,
  getPhoneOrFaxNumbers,
  formatReportDate,
  formatReportTime,
  type TendataBasicInfo,
  type TendataCompanyReport,
  type TendataContact,
  type TendataTrade,
} from './company-report';
import styles from './report.module.css';

/** Shows a company's customs report on one page. */
export function TendataViewer({ data }: { data: TendataCompanyReport | null | undefined }) {
  if (!data) return <p className={styles.nothing}>暂无数据</p>;
  const { basic_info: info, contacts, trade_data: trades } = data;
  const phones = getPhoneOrFaxNumbers(info, 'phone');
  const faxes = getPhoneOrFaxNumbers(info, 'fax');
  return (
    <article data-select-all className={styles.report}>
      <header>
        <h2>{info?.name || data.query_company_name || '企业信息'}</h2>
        <p>Tendata 企业数据报告</p>
      </header>
      {info ? <BasicInfo info={info} /> : null}
      {phones.length || faxes.length ? (
        <Card title="联系方式">
          <dl className={styles.rows}>
            <Numbers label="电话" values={phones} />
            <Numbers label="传真" values={faxes} />
          </dl>
        </Card>
      ) : null}
      <Card title="贸易统计">
        <div className={styles.tiles}>
          <p data-catalog="imports">
            进口交易
            <strong>{info?.totalImportTrades || 0}</strong>
          </p>
          <p data-catalog="exports">
            出口交易
            <strong>{info?.totalExportTrades || 0}</strong>
          </p>
        </div>
      </Card>
      {contacts?.length ? (
        <Card title="联系人信息">
          <PagedList items={contacts} row={Contact} />
        </Card>
      ) : null}
      {trades?.length ? (
        <Card title="贸易数据">
          <Trades catalog="imports" title="进口记录" trades={trades} />
          <Trades catalog="exports" title="出口记录" trades={trades} />
        </Card>
      ) : null}
      <footer>{`数据更新时间: ${formatReportTime(data.updated_at) || '未知'}`}</footer>
    </article>
  );
}

function Card({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className={styles.card}>
      <h3>{title}</h3>
      <div>{children}</div>
    </section>
  );
}

function BasicInfo({ info }: { info: TendataBasicInfo }) {
  return (
    <Card title="基本信息">
      <dl className={styles.rows}>
        {getBasicInfoRows(info).map(([label, value]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>{value}</dd>
          </div>
        ))}
        {info.businessDesc ? (
          <div data-tall>
            <dt>业务描述</dt>
            <dd>{info.businessDesc}</dd>
          </div>
        ) : null}
      </dl>
    </Card>
  );
}

function Numbers({ label, values }: { label: string; values: string[] }) {
  if (!values.length) return null;
  return (
    <div>
      <dt>{label}</dt>
      <dd>
        {values.map((value) => (
          <p key={value}>{value}</p>
        ))}
      </dd>
    </div>
  );
}

/** A list with its own page buttons. */
function PagedList<Item extends { id?: string | number }>({
  items,
  row: Row,
}: {
  items: readonly Item[];
  row: ComponentType<{ item: Item }>;
}) {
  const [page, setPage] = useState(1);
  return (
    <>
      <ul className={styles.list}>
        {getPageRows(items, page).map((item, index) => (
          <li key={item.id ?? index}>
            <Row item={item} />
          </li>
        ))}
      </ul>
      <Pager total={items.length} page={page} onPage={setPage} />
    </>
  );
}

function Contact({ item }: { item: TendataContact }) {
  const { name, status, positionTag, position, email, location } = item;
  // The service marks contacts as "WHITE" or "GREY", which only changes the colour of the badge.
  return (
    <>
      <p className={styles.top}>
        <strong>{name}</strong>
        <span className={styles.badge} data-white={status === 'WHITE' || undefined}>
          {positionTag || 'OTHER'}
        </span>
      </p>
      <p>{position}</p>
      {email ? <p>{`📧 ${email}`}</p> : null}
      {location ? <p>{`📍 ${location}`}</p> : null}
    </>
  );
}

function Trades(props: { catalog: 'imports' | 'exports'; title: string; trades: readonly TendataTrade[] }) {
  const { catalog, title } = props;
  const trades = props.trades.filter((trade) => trade.catalog === catalog);
  if (!trades.length) return null;
  return (
    <section className={styles.trades} data-catalog={catalog}>
      <h4>{`${title} (${trades.length})`}</h4>
      <PagedList items={trades} row={Trade} />
    </section>
  );
}

function Trade({ item: trade }: { item: TendataTrade }) {
  const { date, sumOfUsd, goodsDesc, hsCode, quantity, quantityUnit, exporter } = trade;
  const { portOfDeparture: from, portOfArrival: to } = trade;
  const details = [
    hsCode?.[0] ? `HS: ${hsCode[0]}` : '',
    Number(quantity ?? 0) === 0 ? '' : `数量: ${quantity} ${quantityUnit ?? ''}`.trimEnd(),
  ].filter(Boolean);
  return (
    <>
      <p className={styles.top}>
        <span>{formatReportDate(date) || '未知日期'}</span>
        {sumOfUsd && Number(sumOfUsd) !== 0 ? <strong>{formatTendataAmount(sumOfUsd)}</strong> : null}
      </p>
      {goodsDesc?.[0] ? <p className={styles.goods}>{goodsDesc[0]}</p> : null}
      {details.length ? (
        <p className={styles.details}>
          {details.map((detail) => (
            <span key={detail}>{detail}</span>
          ))}
        </p>
      ) : null}
      {exporter ? <p>{`供应商: ${exporter}`}</p> : null}
      {from && to ? <p>{`${from} → ${to}`}</p> : null}
    </>
  );
}
