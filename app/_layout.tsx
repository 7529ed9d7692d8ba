import { QueryClientProvider } from '@tanstack/react-query';
import { Redirect, Stack, usePathname } from 'expo-router';
import { DarkTheme, DefaultTheme, ThemeProvider } from 'expo-router/react-navigation';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChangelogBootstrapModal } from '@/components/changelog/ChangelogBootstrapModal';
import { TaskNews } from '@/components/generation/TaskNews';
import { Zoom } from '@/components/ui';
import { DialogHost } from '@/components/ui/DialogHost';
import { PressGuard } from '@/components/ui/PressGuard';
import { ToastHost } from '@/components/ui/ToastHost';
import { readPerson } from '@/lib/api/session';
import { front } from '@/lib/front';
import { isLeftOut, screenAt } from '@/lib/left-out';
import { cache } from '@/lib/load';
import { HOME } from '@/lib/navigation';
import { whenIdle } from '@/lib/platform/idle';
import { beneathLinks, useKeptStart } from '@/lib/platform/linked-start';
import { orientation } from '@/lib/platform/orientation';
import { useSideWheel } from '@/lib/platform/side-wheel';
import { useSpaceKey } from '@/lib/platform/space-key';
import { colorPhone } from '@/lib/theme/phone-colors';
import { AppPreferencesProvider, useAppPreferences } from '@/lib/theme/preferences';
import { useColorScheme } from '@/lib/theme/use-theme';
import { useTracking } from '@/lib/tracking/use-tracking';
import { endAllTurns } from '@/lib/turns';
import { hydrateUploadLimitsFromStorage, refreshUploadLimits } from '@/lib/upload-limits/store';
import { useKeptAnswers } from '@/lib/use-kept-answers';
import { useNewDay } from '@/lib/use-new-day';
// What these keep on the device goes with its person, whichever page is open then.
import '@/lib/home/feed';
import '@/lib/profile-cache';

export const unstable_settings = beneathLinks;

export default function RootLayout() {
  useEffect(() => {
    endAllTurns();
    readPerson();
    whenIdle(() => hydrateUploadLimitsFromStorage().then(() => refreshUploadLimits()));
  }, []);
  return (
    <QueryClientProvider client={cache}>
      <AppPreferencesProvider>
        <RootLayoutInner />
      </AppPreferencesProvider>
      <ChangelogBootstrapModal />
    </QueryClientProvider>
  );
}

function RootLayoutInner() {
  const dark = useColorScheme() === 'dark';
  const { fontScale, hydrated } = useAppPreferences();
  useEffect(() => {
    if (hydrated) colorPhone(dark ? 'dark' : 'light');
  }, [hydrated, dark]);
  usePortrait();
  useFront();
  useKeptStart();
  useSideWheel();
  useSpaceKey();
  useTracking();
  useKeptAnswers();
  useNewDay();
  return (
    <ThemeProvider value={dark ? DarkTheme : DefaultTheme}>
      <View style={[styles.window, { backgroundColor: dark ? '#000' : '#fff' }]}>
        <Zoom scale={fontScale}>
          <Stack
            screenOptions={{ headerShown: false }}
            screenLayout={({ route, children }) =>
              isLeftOut(screenAt(route.name)) ? <Redirect href={HOME} /> : children
            }
          >
            <Stack.Screen name="index" />
            <Stack.Screen
              name="(tabs)"
              options={{ gestureEnabled: false, fullScreenGestureEnabled: false, animation: 'none' }}
            />
            <Stack.Screen
              name="modal"
              options={{ presentation: 'modal', headerShown: true, title: 'Modal' }}
            />
          </Stack>
        </Zoom>
        <PressGuard />
      </View>
      <TaskNews />
      <ToastHost />
      <DialogHost />
      <StatusBar style={dark ? 'light' : 'dark'} />
    </ThemeProvider>
  );
}

/** Tells what only the screen in front may do. */
function useFront() {
  const path = usePathname();
  useEffect(() => front.set(path), [path]);
}

/** Mind maps and videos turn the display themselves; every other screen stands upright. */
function usePortrait() {
  const path = usePathname();
  useEffect(() => {
    if (!/mindmap-content|video\/player/.test(path)) orientation.portrait();
  }, [path]);
}

const styles = StyleSheet.create({ window: { flex: 1, overflow: 'hidden' } });
