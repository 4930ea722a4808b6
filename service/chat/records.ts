/** A conversation as the chat list shows it. */
export interface ChatRecord {
  id: number;
  user_id: string;
  name: string;
  created_at: string;
  updated_at: string;
  last_message_created_at: string;
  latest_message: string;
  is_pinned: boolean;
  agent_id: number | null;
  agent_name: string | null;
  agent_type: string | null;
  agent_avatar_url: string | null;
  inquirer_name: string | null;
  inquirer_position: string | null;
  inquirer_company_name: string | null;
  inquirer_country: string | null;
  company_name: string | null;
  prospect_company_count: number;
  report_count: number;
  contacts_auto_approve_before: string | null;
  contacts_auto_reject_before: string | null;
  background_check_auto_approve_before: string | null;
  background_check_auto_reject_before: string | null;
}
