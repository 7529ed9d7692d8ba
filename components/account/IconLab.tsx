import { ScrollView, StyleSheet, View } from 'react-native';
import { Icon, type IconName, Screen, Tap, ThemedText } from '@/components/ui';
import { getFormatColor } from '@/lib/library/formats';
import { copyText } from '@/lib/platform/copy';
import { alert } from '@/lib/platform/dialog';
import { HomePreviewTheme } from '@/lib/theme/colors';

const copy = async (icon: string) =>
  (await copyText(icon)) ? alert('已复制', icon) : alert('复制失败', '请稍后重试');

type Section = { title: string; hint: string; tint: string; items: [icon: IconName, note: string][] };

const COURSE = getFormatColor('course');
const SECTIONS: Section[] = [
  {
    title: '课程（常用备选）',
    hint: '与列表行一致：浅底 + tint 26px 图标',
    tint: COURSE,
    items: [
      ['library-outline', '当前'],
      ['reader-outline', '阅读'],
      ['school-outline', '校舍'],
      ['book-outline', '书本'],
      ['easel-outline', '讲台'],
      ['clipboard-outline', '大纲'],
      ['play-circle-outline', '视频课'],
      ['film-outline', '影片'],
      ['layers-outline', '分层'],
      ['ribbon-outline', '证书感'],
      ['sparkles-outline', 'AI 感'],
    ],
  },
  {
    title: 'AI 创作顶栏 / 生成类型',
    hint: 'ai-create FORMAT_META、TABS',
    tint: '#6366f1',
    items: [
      ['library-outline', 'AI 伴学课'],
      ['albums-outline', '记忆卡'],
      ['help-circle-outline', '出题'],
      ['image-outline', '图解'],
      ['chatbubbles-outline', '答疑'],
      ['create-outline', '挖空'],
      ['git-branch-outline', '脑图'],
      ['document-text-outline', '笔记'],
      ['document-outline', 'PDF'],
      ['easel-outline', '幻灯'],
    ],
  },
  {
    title: '资料库 / 首页常用',
    hint: 'folder、发现、文件格式',
    tint: '#2563eb',
    items: [
      ['folder-outline', '资料库文件夹'],
      ['cloud-outline', '云端'],
      ['git-network-outline', '图表/脑图入口'],
      ['document-attach-outline', 'PDF'],
      ['albums-outline', '闪卡'],
      ['time-outline', '最近'],
      ['color-wand-outline', 'AI 生成'],
      ['log-in-outline', '登录'],
      ['rocket-outline', '引导'],
    ],
  },
  {
    title: '通知 / 专题标签',
    hint: 'notifications、topics 资源类型',
    tint: '#0ea5e9',
    items: [
      ['megaphone-outline', '系统'],
      ['library-outline', '课程'],
      ['chatbubble-ellipses-outline', 'Agent'],
      ['newspaper-outline', '订阅'],
      ['book-outline', '学习'],
      ['text-outline', '填空'],
    ],
  },
];

/** The glyphs that the app is drawn with. A press copies a name. */
export const IconLab = () => (
  <Screen title="图标实验室">
    <ScrollView contentContainerStyle={styles.page}>
      <ThemedText type="hint">与产品相关的图标名称；点一下即可复制，粘贴到 Icon 的 name 里使用。</ThemedText>
      {SECTIONS.map(({ title, hint, tint, items }) => (
        <View key={title} style={styles.section}>
          <ThemedText type="heading">{title}</ThemedText>
          <ThemedText type="hint">{hint}</ThemedText>
          <View style={styles.grid}>
            {items.map(([icon, note]) => (
              <Tap key={icon} label={`${icon}，${note}`} onPress={() => copy(icon)} style={styles.tile}>
                <View style={[styles.icon, { backgroundColor: `${tint}20` }]}>
                  <Icon name={icon} size={26} color={tint} />
                </View>
                <ThemedText numberOfLines={2} style={styles.name}>
                  {icon}
                </ThemedText>
                <ThemedText type="hint" style={styles.name}>
                  {note}
                </ThemedText>
              </Tap>
            ))}
          </View>
        </View>
      ))}
      <View>
        <ThemedText type="heading">主色对照</ThemedText>
        <ThemedText type="hint">课程 tint（getFormatColor('course')）：{COURSE}</ThemedText>
        <ThemedText type="hint">我的页菜单主色：{HomePreviewTheme.primary}</ThemedText>
      </View>
    </ScrollView>
  </Screen>
);

const styles = StyleSheet.create({
  page: { gap: 20, padding: 16 },
  section: { gap: 6 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 14, paddingTop: 6 },
  tile: { width: '33%', minWidth: 96, alignItems: 'center', gap: 4, paddingHorizontal: 5 },
  icon: { width: 48, height: 48, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  name: { fontSize: 11, lineHeight: 15, textAlign: 'center' },
});
