/** What words of another language often mean alike: beside each other both would be right. */
const ALIKE = `
重要 必要 必不可少 必需 关键 至关 | 引起 导致 造成 产生 招致 | 帮助 协助 援助 支持 | 增加 增长 增多 提高 上升 扩大
减少 降低 下降 缩小 | 得到 获得 取得 赢得 收到 | 放弃 抛弃 废除 取消 | 允许 许可 批准 同意 准许 | 拒绝 谢绝 婉拒 否认
开始 着手 发起 发动 | 继续 持续 保持 维持 | 足够 充足 丰富 大量 许多 | 明显 显著 清楚 清晰 | 困难 艰难 严厉 严格 严峻
快速 迅速 立刻 立即 马上 | 小心 谨慎 仔细 认真 | 高兴 愉快 快乐 满意 | 悲伤 难过 沮丧 失望 | 生气 愤怒 恼火
害怕 恐惧 担心 焦虑 | 解释 说明 阐明 描述 | 证明 证实 确认 核实 | 保护 保卫 维护 防止 防御 预防 | 破坏 毁坏 毁灭 摧毁 损害 损坏
提供 供应 供给 给予 赠送 | 建立 建造 创立 创建 成立 形成 | 改变 改善 改进 转变 变化 调整 调节 | 目的 目标 意图 打算
能力 才能 技能 技巧 天赋 | 奇怪 陌生 古怪 罕见 | 准确 精确 正确 恰当 合适 | 观点 看法 态度 意见 | 考虑 思考 认为 想
发现 找到 查明 弄清 | 努力 尝试 试图 | 选择 挑选 选拔 决定 | 完成 实现 达到 履行 | 分开 分离 分配 分发 划分
要求 需要 需求 请求 | 依赖 依靠 取决 信任`
  .split(/[\n|]/)
  .map((words) => words.split(' ').filter(Boolean));

/**
 * True once a single group has a word inside each text, the same word or two different ones:
 * "提高效率" and "增长率" meet in one group, "增加" and "减少" in none. Blanks must stay filtered out of the
 * groups, since an empty word is found in every text.
 */
export const meanAlike = (one: string, other: string) =>
  ALIKE.some((words) => [one, other].every((text) => words.some((word) => text.includes(word))));
