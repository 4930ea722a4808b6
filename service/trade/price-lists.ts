import type { Page } from './company-facts';
import { goodsByName, type Product } from './goods';

const GOODS_COLUMN = /^(?:品名|名称|产品|中文品名|商品|货物|货品|product|description|item name)/i;

/** The tables of a page, without titles above their headings. */
const sheetsIn = (text: string) =>
  (text.match(/(?:^\|.*\|$\n?)+/gm) ?? []).map((table) => {
    const rows = table
      .trim()
      .split('\n')
      .filter((row) => !/^[|\s:-]+$/.test(row))
      .map((row) =>
        row
          .slice(1, -1)
          .split('|')
          .map((cell) => cell.trim()),
      );
    const filled = rows.map((row) => (row.filter(Boolean).length > 1 ? row : []));
    // Dates and terms may also precede the headings.
    const goodsHeadingIndex = filled.findIndex((row) => row.some((cell) => GOODS_COLUMN.test(cell)));
    const headingIndex = goodsHeadingIndex < 0 ? filled.findIndex((row) => row.length) : goodsHeadingIndex;
    return { headings: rows[headingIndex] ?? [], rows: rows.slice(headingIndex + 1) };
  });

/** The goods of a price list, with the data in its columns. */
export function goodsInPriceLists(text: string): Product[] {
  return sheetsIn(text).flatMap(({ headings, rows }) => {
    const column = (words: RegExp) => headings.findIndex((heading) => words.test(heading));
    const goodsColumn = column(GOODS_COLUMN);
    if (goodsColumn < 0 || column(/客户|联系人|邮箱|问题/) >= 0) return [];
    const [english, price, tariff] = [
      column(/英文|english/i),
      column(/价|FOB|EXW|USD|price/i),
      column(/HS|海关编码|税号/i),
    ];
    return rows.flatMap((row) => {
      const name = row[goodsColumn] ?? '';
      if (name.length < 2 || /^(?:合计|总计|备注)/.test(name)) return [];
      const goods = goodsByName(name);
      return {
        ...goods,
        english: row[english] || goods.english,
        hsCode: row[tariff]?.replaceAll(/\D/g, '').slice(0, 6) || goods.hsCode,
        price: Number(/\d[\d.]*/.exec(row[price] ?? '')?.[0]) || goods.price,
      };
    });
  });
}

/** The lowest minimum order in the price lists: "500 套"; '' when unknown. */
export function smallestOrder(pages: readonly Page[]): string {
  const orders = pages.flatMap(({ text }) =>
    sheetsIn(text).flatMap(({ headings, rows }) => {
      const orderColumn = headings.findIndex((heading) => /起订|MOQ/i.test(heading));
      const unit = /[（(](\p{sc=Han})[)）]/u.exec(headings[orderColumn] ?? '')?.[1] ?? '件';
      return rows.flatMap((row) => {
        const count = Number(/^\d+/.exec(row[orderColumn]?.replaceAll(',', '') ?? '')?.[0]);
        return count ? { count, unit } : [];
      });
    }),
  );
  const lowest = orders.toSorted((a, b) => a.count - b.count)[0];
  return lowest ? `${lowest.count} ${lowest.unit}` : '';
}
