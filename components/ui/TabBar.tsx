import type { BottomTabBarProps } from 'expo-router/js-tabs';
import { CommonActions, useTheme } from 'expo-router/react-navigation';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { tick } from '@/lib/platform/haptics';
import { HomePreviewTheme } from '@/lib/theme/colors';

type Props = Pick<BottomTabBarProps, 'state' | 'navigation'> & {
  tabs: Record<string, { title: string; icon(tab: { isPicked: boolean; color: string }): ReactNode }>;
  /** The room that the phone's own bar takes at the lower edge. */
  below: number;
};

/** The app's main places. The navigator's own bar measures and draws itself several times while the app starts. */
export function TabBar({ state, navigation, tabs, below }: Props) {
  const { colors, dark } = useTheme();
  const room = { height: 54 + below, paddingBottom: below };
  return (
    <View
      role="tablist"
      style={[styles.bar, room, { backgroundColor: colors.card, borderColor: colors.border }]}
    >
      {state.routes.map(({ key, name, params }, index) => {
        const tab = tabs[name];
        if (!tab) return null;
        const isPicked = index === state.index;
        const color = isPicked
          ? HomePreviewTheme.primary
          : dark
            ? 'rgba(229, 229, 231, 0.5)'
            : 'rgba(28, 28, 30, 0.5)';
        return (
          <Pressable
            key={key}
            role="tab"
            aria-selected={isPicked}
            style={styles.tab}
            onPressIn={tick}
            onPress={() => {
              const press = navigation.emit({ type: 'tabPress', target: key, canPreventDefault: true });
              if (!isPicked && !press.defaultPrevented)
                navigation.dispatch({ ...CommonActions.navigate(name, params), target: state.key });
            }}
          >
            {tab.icon({ isPicked, color })}
            <Text style={[styles.title, { color }]}>{tab.title}</Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', paddingTop: 4, borderTopWidth: StyleSheet.hairlineWidth },
  tab: { flex: 1, alignItems: 'center', paddingTop: 1, gap: 2 },
  title: { fontSize: 10, fontWeight: '500' },
});
