import { readdirSync, readFileSync } from 'node:fs';
import { bucket, type ExamBucket, examKindLabel } from '@/lib/calendar/exams';
import { daysAgo, now } from '../clock';
import { eventsOf, SERIES } from '../exams/series';
import { headed } from '../reading/headed';
import { today } from '../schedules/schedules';

/** What a page of the sample site says. */
export type Report = { slug: string; title: string; summary: string; content: string; published_at: string };
type Column = { title: string; about: string; reports: () => Report[] };

const home = new URL('methods/', import.meta.url);

/** How to learn, a new one every few days. */
export const methods = readdirSync(home).map((file, place) => {
  const { fields, content } = headed(readFileSync(new URL(file, home), 'utf8'));
  const { title = '', summary = '', category = '', tags = '', importance } = fields;
  return {
    slug: file.replace('.md', ''),
    title,
    summary,
    content,
    category,
    tags: tags.split(', '),
    importance: Number(importance),
    published_at: daysAgo(1 + 3 * place),
  };
});

/** What has to be done at each step of an exam. */
const STEPS: Record<ExamBucket, string[]> = {
  register_open: [
    '提前准备证件照、学历信息和本人手机号',
    '在网上填写报名信息，核对姓名和证件号码',
    '交费成功后报名才算完成',
  ],
  register_close: [
    '还没交费的考生请在当天系统关闭前完成',
    '逾期不再补报，也不能更改报考科目',
    '保存好报名序号，打印准考证时要用',
  ],
  exam: [
    '带好准考证和有效证件，提前一小时到达考点',
    '开考后迟到的考生不能入场',
    '手机等电子设备交到指定位置',
  ],
  score: [
    '凭证件号码和准考证号查询',
    '对成绩有疑问的，可以在公布后的规定时间内申请复核',
    '合格考生留意后续的审核和面试安排',
  ],
  other: ['仔细核对职位、专业和学历要求', '关注当地考试机构随后发布的安排', '下载附件，留意每一步的截止时间'],
};
const LATEST = 12;
/** How many notices came before their day, since somebody wanted to see a new one. */
let early = 0;

function notices(): Report[] {
  const year = Number(today().slice(0, 4));
  const all = [year - 1, year, year + 1].flatMap((one) => eventsOf(SERIES, one));
  const past = all.filter(({ start_date }) => start_date <= today()).length;
  return all.slice(Math.max(0, past - LATEST), past + early).map((event, place, shown) => {
    const { milestone_id, series_name, region, kind, season_label, start_date, note } = event;
    const step = examKindLabel(kind);
    const isEarly = place >= shown.length - early;
    return {
      slug: String(milestone_id),
      title: `${series_name}${step === '公告' ? '招考公告' : `${step}通知`}（${season_label}）`,
      summary: `${region ? `【${region}】` : ''}${series_name}${step}：${start_date}。${note ?? ''}`,
      content: [
        `${series_name}的${step}时间为 **${start_date}**${note ? `（${note}）` : ''}，请考生留意以下事项。`,
        '## 注意事项',
        STEPS[bucket(kind)].map((line, place) => `${place + 1}. ${line}。`).join('\n'),
      ].join('\n\n'),
      published_at: isEarly ? now() : `${start_date}T01:00:00.000Z`,
    };
  });
}

export const COLUMNS: Record<string, Column> = {
  exams: { title: '招考公告栏', about: '各类考试每一步的时间和注意事项', reports: notices },
  methods: { title: '备考方法', about: '少走弯路的学习方法', reports: () => methods },
};
export const comeEarly = () => {
  early++;
};
