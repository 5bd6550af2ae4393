import type { AgentLevel, QualifiedMember } from './api/members'

/** Levels of the agent programme, lowest first. */
export const levelTexts: readonly string[] = ['社区经理', '加盟店', '合伙人']

/** Undefined for members without a level. */
export const levelText = (level: AgentLevel | undefined) => levelTexts[Number(level) - 1]

/** Two fields may contain the member's level: the higher one is used. */
export const levelOfMember = ({ agent_type, agent, qtys = '' }: QualifiedMember) =>
  levelText(Math.max(Number(agent_type) || 0, Number(agent) || 0) as AgentLevel) ?? qtys
