import { CELL } from './cell';
import { nameOf } from './headings';

/** How the names of accounts begin. Each further one has a line of its own, and files lose how far that is set in. */
const ACCOUNTS =
  '银行存款|其他货币资金|交易性金融|应收|应付|预付|预收|合同|坏账|其他应|其他债权|其他权益|其他业务|其他综合|其他收益|在途物资|原材料|发出商品|商品进销|委托|周转材料|包装物|低值易耗|存货|待处理|待摊|长期|债权投资|持有|投资|固定资产|累计|在建工程|工程物资|无形资产|商誉|使用权|租赁|递延|短期借款|应交|预计负债|专项|实收资本|股本|资本公积|盈余公积|本年利润|利润分配|生产成本|制造费用|劳务成本|研发支出|主营业务|营业外|公允价值|税金及附加|销售费用|管理费用|财务费用|资产减值|信用减值|资产处置|所得税费用|以前年度|库存|现金|材料|事业|财政|零余额|业务活动|单位管理|经营';
/** "转入清理：" over "借：固定资产清理", "累计折旧" and "贷：固定资产" */
const ENTRY = new RegExp(
  String.raw`^(?:(?!\s*[借贷]\s*[：:])(.*?[^\s：:])[：:]?\s*)?(借\s*[：:].*(?:\n\s*(?:[借贷]\s*[：:].*|(?:${ACCOUNTS})[^。，：:\n]*$))*)`,
  'gm',
);

/** A text in which each entry of a bookkeeper stands as a whole beside what is booked: who learns a part of it learns what is wrong. */
export const withEntries = (text: string) =>
  text.replace(ENTRY, (written, booked = '', entry: string) => {
    if (!/贷\s*[：:]/.test(entry)) return written;
    const [heading = '', name = ''] = [/^#.*/.exec(booked)?.[0], nameOf(booked.replace(/^[#\s]+/, ''))];
    const isNamed = name && !/[。；]$|^【?例/.test(name);
    const whole = isNamed ? name + CELL + entry.trim().replace(/\s*\n\s*/g, '　') : heading ? '' : booked;
    return [heading, whole].filter(Boolean).join('\n');
  });
