/**
 * Generates Chinese sales answers, always with the same result. A serial number about every 50 characters
 * shows the benchmark how much of the text has been rendered.
 */
const LINES = [
  '东南亚市场对太阳能水泵的需求在过去三年保持增长，采购方多为工程承包商与农业合作社，决策周期约为六到十周，批次 #。',
  '建议优先联系具备 **进口资质** 的分销商，并在首封邮件中说明 `MOQ`、交期与认证（CE、IEC 61215），参考编号 #。',
  '根据海关数据，该公司 2025 年共进口 37 批次，主要来自宁波与深圳，单批金额在 2 万至 8 万美元之间，记录号 #。',
  '如对方在 72 小时内未回复，可发送第二封跟进邮件，附上同类项目案例与[产品手册](https://example.com/a.pdf)，编号 #。',
  '**“重点”**客户的采购负责人通常在季度末确认预算，跟进时语气保持克制，先询问库存与到货窗口，线索号 #。',
];

/**
 * Serials keep six digits starting with 1, the pattern the harness searches for, as long as a text
 * has at most 100,000 of them.
 */
export const FIRST_SERIAL = 100_000;

export interface Text {
  text: string;
  /** The end position of each serial number in the text. */
  serials: number[];
}

class Writer {
  text = '';
  serials: number[] = [];
  /**
   * The capturing group makes split keep each '#', which becomes the next serial. In a new writer
   * 'No. #' gives 'No. 100000' and serials [10], the position just after the last digit.
   */
  add(template: string): this {
    for (const part of template.split(/(#)/)) {
      if (part !== '#') this.text += part;
      else {
        this.text += String(FIRST_SERIAL + this.serials.length);
        this.serials.push(this.text.length);
      }
    }
    return this;
  }
  line = (index: number): string => LINES[index % LINES.length] ?? '';
  until(length: number): Text {
    const text = this.text.slice(0, length);
    // The cut may fall inside a number. A serial that ends beyond it is dropped, because the
    // harness waits for the last listed serial and would run to its time limit if that one never
    // appeared.
    return { text, serials: this.serials.filter((end) => end <= length) };
  }
}

function section(writer: Writer, index: number): void {
  // A literal '#' would become a serial in add, so the heading mark travels as a control character
  // until finish restores it.
  writer.add(`=H= ${index + 1}. 客户开发建议\n\n`.replace('=H=', '\u0001'));
  writer.add(`${writer.line(index)}${writer.line(index + 1)}\n\n${writer.line(index + 2)}\n\n`);
  writer.add(`- 公司官网与领英主页核对\n- 采购负责人：**Nguyen Van ${index}**\n- 下一步：发送报价单 #\n\n`);
  if (index % 2 === 0) {
    writer.add('| 公司 | 国家 | 评分 | 邮箱 |\n| --- | --- | --- | --- |\n');
    for (let row = 0; row < 6; row += 1)
      writer.add(`| Green Pump # | 越南 | ${60 + row * 5} | buyer${row}@example.com |\n`);
    writer.add('\n');
  }
  if (index % 3 === 2)
    writer.add(
      `> ${writer.line(index)}\n\n1. 第一步：确认需求\n2. 第二步：寄送样品 #\n3. 第三步：签订合同\n\n`,
    );
}

const finish = (writer: Writer, length: number): Text => {
  // Swaps one character for one, so the recorded serial positions stay valid.
  writer.text = writer.text.replaceAll('\u0001', '#');
  return writer.until(length);
};

/** Headings, paragraphs, lists, small tables and quotes. */
export function plainText(length: number): Text {
  const writer = new Writer();
  // Adds whole sections until the length is reached; finish cuts off the surplus.
  for (let index = 0; writer.text.length < length; index += 1) section(writer, index);
  return finish(writer, length);
}

const TABLE = 20_000;

/** Additionally contains code, formulas, file links and a table of 20,000 characters in the middle. */
export function richText(length: number): Text {
  const writer = new Writer();
  let table = false;
  for (let index = 0; writer.text.length < length; index += 1) {
    section(writer, index);
    writer.add(
      `见[报价记录 #](u1/files/report-${index}.pdf)与[装箱单](u1/files/packing-${index}.xlsx)。\n\n`,
    );
    if (index % 2)
      writer.add(
        `到岸价为 $P_{${index}} = (f + c)(1 + t)$，其中 $t$ 为关税率，序号 #。\n\n$$\n\\sum_{i=1}^{n} c_i x_i^{${index}} \\le B\n$$\n\n`,
      );
    if (index % 3 === 1) {
      writer.add('```js\n');
      for (let line = 0; line < 14; line += 1)
        writer.add(`const lead${line} = await findLead({ country: "VN", page: # });\n`);
      writer.add('```\n\n');
    }
    // Adds the table once, after the first section that ends beyond a third of the length, so past
    // 20,000 characters for 60,000. In a short text it overruns the end and is cut.
    if (!table && writer.text.length > length / 3) {
      table = true;
      const start = writer.text.length;
      writer.add('| 公司 | 国家 | 年进口额 | 负责人 | 邮箱 |\n| --- | --- | ---: | --- | --- |\n');
      for (let row = 0; writer.text.length < start + TABLE; row += 1)
        writer.add(
          `| Mekong Agro # | 越南 | ${1000 + row * 37} | **Tran ${row}** | buyer${row}@example.com |\n`,
        );
      writer.add('\n');
    }
  }
  return finish(writer, length);
}
