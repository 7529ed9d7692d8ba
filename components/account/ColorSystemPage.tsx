import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Card, Icon, Screen, ThemedText } from '@/components/ui';
import { AppPrimaryColor, AppPrimaryColorStrong } from '@/lib/theme/colors';
import {
  AppPrimaryColorCompareDeepSteps,
  DesignBrandRamps,
  DesignSemantic,
  DesignSurfaces,
  DesignText,
  RAMP_STEPS,
} from '@/lib/theme/design-tokens';
import { contrastFgForBg, mixHex } from '@/lib/theme/mix';
import {
  QuickCreateIconColorOrder,
  QuickCreateIconColors,
  QuickCreateSectionBackground,
} from '@/lib/theme/quick-create';
import { useColorScheme, usePalette, useTint } from '@/lib/theme/use-theme';

const PAPER = '#F6F0E6';
const THEME = '#6A4040';
type Step = { label: string; hex: string };
const step = (label: string, hex: string): Step => ({ label, hex });

const PAPER_STEPS = [
  step('基准 · 纸感底', PAPER),
  step('更浅（混白）', mixHex(PAPER, '#ffffff', 0.38)),
  step('略深（混黑）', mixHex(PAPER, '#000000', 0.06)),
  step('区隔 / 卡片', mixHex(PAPER, '#000000', 0.11)),
  step('弱描边向', mixHex(PAPER, THEME, 0.09)),
  step('中描边向', mixHex(PAPER, THEME, 0.16)),
];
const THEME_STEPS = [
  step('基准 · 主题色', THEME),
  step('浅 18%', mixHex(THEME, '#ffffff', 0.18)),
  step('浅 38%', mixHex(THEME, '#ffffff', 0.38)),
  step('浅 58%', mixHex(THEME, '#ffffff', 0.58)),
  step('深 10%', mixHex(THEME, '#000000', 0.1)),
  step('深 20%', mixHex(THEME, '#000000', 0.2)),
  step('浅底上弱化', mixHex(PAPER, THEME, 0.2)),
];
const RAMPS = { primary: '主色调', blue: '蓝色系', cyan: '青色系', amber: '琥珀色', error: '错误色' };
const SEMANTIC = [
  { key: 'success', title: '成功', text: '操作已成功完成', glyph: 'checkmark-circle' },
  { key: 'error', title: '错误', text: '出现问题，请重试', glyph: 'close-circle' },
  { key: 'warning', title: '警告', text: '请在继续前仔细检查', glyph: 'warning' },
  { key: 'info', title: '信息', text: '有更多信息可供查看', glyph: 'information-circle' },
] as const;
const TEXTS = {
  primary: '主要文字',
  secondary: '次要文字',
  tertiary: '辅助文字',
  placeholder: '占位符',
  disabled: '禁用文字',
  link: '链接文字',
  emphasis: '强调文字',
};
const SURFACES = {
  base: '底层背景',
  elevated: '抬升表面',
  muted: '弱对比表面',
  border: '分割线 / 描边',
  overlay: '遮罩',
};
const keysOf = <Key extends string>(table: Record<Key, unknown>) => Object.keys(table) as Key[];

/** Every colour that the app is drawn with. */
export function ColorSystemPage() {
  const scheme = useColorScheme();
  const isNight = scheme === 'dark';
  const { border } = usePalette();
  const surfaces = DesignSurfaces[scheme];
  const { color: theme } = useTint({ color: THEME, fill: PAPER });
  return (
    <Screen title="色彩体系">
      <ScrollView contentContainerStyle={styles.page}>
        <ThemedText type="hint">
          {isNight ? '深色模式' : '浅色模式'} · 与「功能设置」中的夜间模式一致
        </ThemedText>

        <Part
          title="温暖纸感主题（预览）"
          hint={`背景 ${PAPER} · 主题/强调 ${THEME}；下列为混白/混黑/互混的常用阶梯，便于对照`}
        >
          <Card style={[styles.preview, { backgroundColor: isNight ? surfaces.muted : PAPER }]}>
            <Text style={[styles.previewTitle, { color: theme }]}>标题与主按钮色</Text>
            <Text style={{ color: mixHex(THEME, PAPER, 0.42) }}>次要说明文字（主色向底混 42%）</Text>
            <View style={styles.row}>
              <Text style={[styles.button, { color: '#ffffff', backgroundColor: THEME }]}>主要操作</Text>
              <Text
                style={[
                  styles.button,
                  { color: theme, borderWidth: 1, borderColor: mixHex(PAPER, THEME, 0.22) },
                ]}
              >
                线框
              </Text>
            </View>
          </Card>
          <ThemedText type="hint">底色系（由 {PAPER} 衍生）</ThemedText>
          <Steps steps={PAPER_STEPS} />
          <ThemedText type="hint">主题色（由 {THEME} 衍生）</ThemedText>
          <Steps steps={THEME_STEPS} />
        </Part>

        <View style={[styles.pair, { borderColor: border }]}>
          <Accent
            name="应用主色 · primary"
            hex={AppPrimaryColor}
            hint="HomePreviewTheme.primary · lib/theme/colors · AppPrimaryColor"
          />
          <Accent
            name="主色加深 · primaryStrong"
            hex={AppPrimaryColorStrong}
            hint="图标 / 强调控件；与快捷创作「AI 出题」标色同源 · HomePreviewTheme.primaryStrong"
          />
        </View>
        <Part
          title="主色加深对比"
          hint={`相对主色 ${AppPrimaryColor} 的梯度示例（仅展示对比；当前业务主色加深为 ${AppPrimaryColorStrong}）`}
        >
          <Steps plain steps={AppPrimaryColorCompareDeepSteps} />
        </Part>

        <Part
          title="快捷创作图标"
          hint={`AI 创作页网格卡片：图标容器背景 + 图标色；区块浅底 ${QuickCreateSectionBackground}`}
        >
          <Plate fill={isNight ? surfaces.muted : QuickCreateSectionBackground}>
            {QuickCreateIconColorOrder.map((key, place) => {
              const { label, iconBg, iconColor } = QuickCreateIconColors[key];
              return (
                <Line key={key} place={place}>
                  <View style={[styles.mark, { backgroundColor: iconBg }]}>
                    <View style={[styles.markDot, { backgroundColor: iconColor }]} />
                  </View>
                  <Named name={label} text={`底 ${iconBg} · 标 ${iconColor}`} />
                </Line>
              );
            })}
          </Plate>
        </Part>

        <Part title="品牌色彩">
          {keysOf(DesignBrandRamps).map((key) => (
            <View key={key} style={styles.ramp}>
              <ThemedText type="hint">{RAMPS[key]}</ThemedText>
              <ScrollView
                horizontal
                showsHorizontalScrollIndicator={false}
                contentContainerStyle={styles.steps}
              >
                {RAMP_STEPS.map((place) => (
                  <View key={place} style={styles.rampStep}>
                    <Text
                      style={[
                        styles.rampColor,
                        {
                          backgroundColor: DesignBrandRamps[key][place],
                          color: place >= 500 ? '#ffffff' : '#0f172a',
                        },
                      ]}
                    >
                      {place}
                    </Text>
                    <ThemedText type="hint" style={styles.tiny}>
                      {DesignBrandRamps[key][place]}
                    </ThemedText>
                  </View>
                ))}
              </ScrollView>
            </View>
          ))}
        </Part>

        <Part title="语义色彩">
          {SEMANTIC.map(({ key, title, text, glyph }) => {
            const { bg, fg, accent } = DesignSemantic[scheme][key];
            return (
              <View
                key={key}
                style={[
                  styles.semantic,
                  { backgroundColor: bg, borderColor: isNight ? surfaces.border : 'transparent' },
                ]}
              >
                <Icon name={glyph} size={28} color={accent} />
                <View>
                  <Text style={[styles.name, { color: fg }]}>{title}</Text>
                  <Text style={{ color: fg }}>{text}</Text>
                </View>
              </View>
            );
          })}
        </Part>

        <Part title="文字色彩">
          <Plate>
            {keysOf(TEXTS).map((key, place) => (
              <Line key={key} place={place}>
                <ThemedText type="hint" style={styles.textName}>
                  {TEXTS[key]}
                </ThemedText>
                <Text numberOfLines={2} style={[styles.sample, { color: DesignText[scheme][key] }]}>
                  敏捷的棕色狐狸跳过了懒惰的狗。
                </Text>
              </Line>
            ))}
          </Plate>
        </Part>

        <Part title="表面色彩">
          <View style={styles.tiles}>
            {keysOf(SURFACES).map((key) => (
              <View key={key} style={styles.tile}>
                <View
                  style={[
                    styles.surface,
                    { backgroundColor: surfaces[key] },
                    // White on a pale page is seen by its edge only.
                    key === 'base' && !isNight && { borderWidth: 1, borderColor: surfaces.border },
                  ]}
                />
                <ThemedText type="hint">{SURFACES[key]}</ThemedText>
              </View>
            ))}
          </View>
        </Part>
      </ScrollView>
    </Screen>
  );
}

const Part = ({ title, hint, children }: { title: string; hint?: string; children: ReactNode }) => (
  <View style={styles.part}>
    <ThemedText type="heading">{title}</ThemedText>
    {hint ? <ThemedText type="hint">{hint}</ThemedText> : null}
    {children}
  </View>
);

const Named = ({ name, text }: { name: string; text: string }) => (
  <View style={styles.words}>
    <ThemedText style={styles.name}>{name}</ThemedText>
    <ThemedText type="hint">{text}</ThemedText>
  </View>
);

function Plate({ fill, children }: { fill?: string; children: ReactNode }) {
  const { elevated, border } = DesignSurfaces[useColorScheme()];
  return (
    <Card style={[styles.plate, { backgroundColor: fill ?? elevated, borderColor: border }]}>{children}</Card>
  );
}

function Line({ place, children }: { place: number; children: ReactNode }) {
  const { border } = DesignSurfaces[useColorScheme()];
  return (
    <View style={[styles.row, styles.line, place > 0 && styles.divided, { borderColor: border }]}>
      {children}
    </View>
  );
}

const Steps = ({ steps, plain }: { steps: Step[]; plain?: boolean }) => (
  <Plate>
    {steps.map(({ label, hex }, place) => (
      <Line key={label} place={place}>
        <View style={[styles.swatch, { backgroundColor: hex }]} />
        <Named name={label} text={hex} />
        {plain ? null : (
          <Text style={[styles.chip, { backgroundColor: hex, color: contrastFgForBg(hex) }]}>Aa</Text>
        )}
      </Line>
    ))}
  </Plate>
);

const Accent = ({ name, hex, hint }: { name: string; hex: string; hint: string }) => (
  <View style={[styles.accent, { backgroundColor: hex }]}>
    <Text style={styles.accentText}>{name}</Text>
    <Text style={styles.accentHex}>{hex}</Text>
    <Text style={[styles.accentText, styles.tiny]}>{hint}</Text>
  </View>
);

const OUTLINE = { borderWidth: StyleSheet.hairlineWidth, borderColor: 'rgba(15, 23, 42, 0.12)' };

const styles = StyleSheet.create({
  page: { gap: 20, padding: 16 },
  part: { gap: 10 },
  preview: { gap: 8, padding: 16 },
  previewTitle: { fontSize: 18, fontWeight: '700' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  button: { overflow: 'hidden', borderRadius: 16, paddingHorizontal: 14, lineHeight: 32 },
  plate: { borderWidth: StyleSheet.hairlineWidth, paddingHorizontal: 12 },
  line: { paddingVertical: 10 },
  divided: { borderTopWidth: StyleSheet.hairlineWidth },
  swatch: { width: 44, height: 44, borderRadius: 10, ...OUTLINE },
  words: { flex: 1 },
  name: { fontSize: 14, fontWeight: '600' },
  chip: { overflow: 'hidden', borderRadius: 6, paddingHorizontal: 8, lineHeight: 24, ...OUTLINE },
  pair: { flexDirection: 'row', overflow: 'hidden', borderRadius: 14, borderWidth: 1 },
  accent: { flex: 1, gap: 4, padding: 14 },
  accentText: { color: '#ffffff' },
  accentHex: { fontSize: 20, fontWeight: '700', color: '#ffffff' },
  mark: { width: 40, height: 40, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  markDot: { width: 14, height: 14, borderRadius: 4 },
  ramp: { gap: 6 },
  steps: { gap: 6 },
  rampStep: { width: 46, alignItems: 'center' },
  rampColor: {
    width: 46,
    height: 40,
    paddingTop: 20,
    overflow: 'hidden',
    borderRadius: 8,
    fontSize: 11,
    textAlign: 'center',
  },
  tiny: { fontSize: 10, lineHeight: 14 },
  semantic: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderRadius: 12,
    borderWidth: 1,
    padding: 14,
  },
  textName: { width: 72 },
  sample: { flex: 1 },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  tile: { flexGrow: 1, width: '30%', minWidth: 100, gap: 4 },
  surface: { height: 56, borderRadius: 10 },
});
