import type { ComponentProps, ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Icon, type IconName, Screen } from '@/components/ui';

type Props = Pick<ComponentProps<typeof Screen>, 'onBack'> & {
  title: string;
  subtitle: string;
  color: string;
  icon: IconName;
  foot?: ReactNode;
  /** Names what is on the page: another thing begins at its top. */
  shown?: string | number;
  children: ReactNode;
};

/** The page of something that is studied item by item, with the badge of its kind. */
export const StudyDetailScaffold = ({
  title,
  subtitle,
  onBack,
  color,
  icon,
  foot,
  shown,
  children,
}: Props) => (
  <Screen
    title={title}
    subtitle={subtitle}
    onBack={onBack}
    foot={foot}
    right={
      <View style={[styles.badge, { backgroundColor: `${color}14` }]}>
        <Icon name={icon} size={16} color={color} />
      </View>
    }
  >
    <ScrollView
      key={shown}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={styles.page}
    >
      {children}
    </ScrollView>
  </Screen>
);

const styles = StyleSheet.create({
  badge: {
    width: 36,
    height: 36,
    marginRight: 12,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
  },
  page: { padding: 16, gap: 14 },
});
