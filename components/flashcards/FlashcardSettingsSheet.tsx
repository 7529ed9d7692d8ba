import { StyleSheet, View } from 'react-native';
import { DropPanel, PanelRow } from '@/components/study/DropPanel';
import { FontSizeRow, ThemeChoice } from '@/components/study/ReadingSettings';
import { Tap, ThemedText, Toggle } from '@/components/ui';
import type { FlashcardStudy } from '@/lib/flashcards/use-flashcard-study';
import { useStudyLook } from '@/lib/study/look';

const THEMES = { day: '日间', night: '夜间', eye: '护眼' };

type Props = { study: FlashcardStudy; visible: boolean; onClose: () => void; top: number };

/** How the cards are shown. */
export function FlashcardSettingsSheet({ study, ...panel }: Props) {
  const { borderColor } = useStudyLook();
  const { settings, changeSettings } = study;
  const { autoFlipEnabled, showHintOnFront, showHintOnBack, showExplanationOnBack } = settings;
  return (
    <DropPanel title="闪卡设置" {...panel}>
      <PanelRow label="自动翻面" hint="正面停留几秒后，自动翻到答案">
        <Toggle
          label="自动翻面"
          value={autoFlipEnabled}
          onChange={(on) => changeSettings({ autoFlipEnabled: on })}
        />
      </PanelRow>
      <PanelRow label="正面显示提示词" hint="开启后提示仅在正面展示，背面不再显示提示词">
        <Toggle
          label="正面显示提示词"
          value={showHintOnFront}
          onChange={(on) => changeSettings({ showHintOnFront: on })}
        />
      </PanelRow>
      <View style={showHintOnFront && styles.off}>
        <PanelRow
          label="背面显示提示词"
          hint={showHintOnFront ? '已开启正面提示时此项无效' : '翻转后在答案下方显示提示'}
        >
          <Toggle
            label="背面显示提示词"
            value={showHintOnBack}
            disabled={showHintOnFront}
            onChange={(on) => changeSettings({ showHintOnBack: on })}
          />
        </PanelRow>
      </View>
      <PanelRow label="背面显示解析">
        <Toggle
          label="背面显示解析"
          value={showExplanationOnBack}
          onChange={(on) => changeSettings({ showExplanationOnBack: on })}
        />
      </PanelRow>
      <FontSizeRow value={settings.fontSize} onChange={(fontSize) => changeSettings({ fontSize })} />
      <ThemeChoice
        labels={THEMES}
        value={settings.themeMode}
        onChange={(themeMode) => changeSettings({ themeMode })}
      />
      <Tap onPress={panel.onClose} style={[styles.close, { borderColor }]}>
        <ThemedText>关闭设置</ThemedText>
      </Tap>
    </DropPanel>
  );
}

const styles = StyleSheet.create({
  off: { opacity: 0.45 },
  close: {
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 22,
    marginBottom: 12,
  },
});
