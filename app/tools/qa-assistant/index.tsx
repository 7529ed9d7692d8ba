export { QaAssistantPage as default } from '@/components/qa-assistant/QaAssistantPage';
