import type { Slide } from '@/lib/api/library';

/** What a free layout can look like, to try before a deck is made with one. */
export const DEMO_CUSTOM_SLIDES: Slide[] = [
  {
    id: 'demo-magazine',
    layout: 'custom',
    title: '杂志风封面',
    html: `<div class="cover">
  <p class="issue">学习特刊 · 第 07 期</p>
  <h1>把难点<em>讲透</em></h1>
  <div class="rule"></div>
  <p class="lead">一张图，一句话，一个例子：记得住的知识都长这样。</p>
</div>`,
    css: `.custom-slide .cover { display: flex; flex-direction: column; justify-content: center; padding: 6% 8%; color: #4a2c17; background: linear-gradient(135deg, #fff1dc, #f7c59f 60%, #ef9a76); }
.custom-slide .issue { margin: 0; font-size: clamp(10px, 2.6vw, 14px); letter-spacing: 0.2em; }
.custom-slide h1 { margin: 4% 0 0; font: 700 clamp(26px, 8vw, 44px)/1.2 Georgia, "Songti SC", serif; }
.custom-slide em { font-style: italic; color: #b4431f; }
.custom-slide .rule { width: 56px; height: 3px; margin: 4% 0; background: #b4431f; }
.custom-slide .lead { margin: 0; font-size: clamp(11px, 3vw, 15px); line-height: 1.5; }`,
    notes: '暖色渐变上只放一句大标题，用一个强调词抓住目光。',
  },
  {
    id: 'demo-dashboard',
    layout: 'custom',
    title: '仪表盘风',
    html: `<div class="board">
  <p class="head"><span class="dot"></span>学习数据<span class="tag">本周</span></p>
  <h2>三个数字看懂进度</h2>
  <div class="cards">
    <div><b>01</b><span>先过一遍目录</span></div>
    <div><b>02</b><span>错题当天重做</span></div>
    <div class="full"><b>03</b><span>周末合上书复述</span></div>
  </div>
</div>`,
    css: `.custom-slide .board { display: flex; flex-direction: column; justify-content: center; padding: 5% 7%; color: #e2e8f0; background: #0b1020; }
.custom-slide .head { display: flex; align-items: center; gap: 8px; margin: 0; font-size: clamp(10px, 2.6vw, 14px); color: #94a3b8; }
.custom-slide .dot { width: 8px; height: 8px; border-radius: 50%; background: #38bdf8; box-shadow: 0 0 10px #38bdf8; }
.custom-slide .tag { margin-left: auto; padding: 2px 8px; border-radius: 10px; background: #1e293b; }
.custom-slide h2 { margin: 4% 0; font-size: clamp(17px, 5vw, 28px); line-height: 1.3; }
.custom-slide .cards { display: grid; grid-template-columns: repeat(3, 1fr); gap: 8px; }
.custom-slide .cards div { padding: 10px; border-radius: 10px; background: #1e293b; }
.custom-slide .cards .full { background: linear-gradient(135deg, #2563eb, #7c3aed); }
.custom-slide b { display: block; font-size: clamp(16px, 4.6vw, 26px); }
.custom-slide .cards span { font-size: clamp(10px, 2.6vw, 14px); line-height: 1.4; }`,
    notes: '深色底上用三张编号卡片并排，最后一张用渐变收尾。',
  },
  {
    id: 'demo-timeline',
    layout: 'custom',
    title: '时间线风',
    html: `<div class="way">
  <h2>七天记忆计划</h2>
  <div class="line"></div>
  <div class="steps">
    <div><b>第 1 天</b><span>通读并画出重点</span></div>
    <div class="now"><b>第 2 天</b><span>用闪卡回想一遍</span></div>
    <div><b>第 4 天</b><span>只看错过的卡片</span></div>
    <div><b>第 7 天</b><span>做一套题检验</span></div>
  </div>
</div>`,
    css: `.custom-slide .way { display: flex; flex-direction: column; justify-content: center; padding: 5% 6%; color: #0f172a; background: #f8fafc; }
.custom-slide h2 { margin: 0 0 6%; font-size: clamp(17px, 5vw, 28px); line-height: 1.3; }
.custom-slide .line { height: 4px; border-radius: 2px; background: linear-gradient(90deg, #2563eb, #14b8a6); }
.custom-slide .steps { display: grid; grid-template-columns: repeat(4, 1fr); gap: 6px; margin-top: 4%; }
.custom-slide .steps div { padding: 8px; border-radius: 10px; }
.custom-slide .now { color: #ffffff; background: #2563eb; }
.custom-slide b { display: block; margin-bottom: 4px; font-size: clamp(11px, 3vw, 16px); }
.custom-slide span { font-size: clamp(10px, 2.5vw, 13px); line-height: 1.4; }`,
    notes: '一条横线串起四个日子，正在进行的一步用实色突出。',
  },
];
