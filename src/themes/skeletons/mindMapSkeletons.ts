/*
 * Lists twelve mind map skeletons as short sets of traits, which makeSkeletonTheme expands into
 * styles for the topic classes, boundaries, summaries and relationships. Text helpers run first
 * and topic helpers wrap their result: outlined(Shape.Rect, uppercase(bold(24)), 3) yields a size
 * of 24pt, weight 700, uppercase text, no fill and a 3pt border. Whatever a form leaves out comes
 * from its manner, so a bare topic still gets the corner shape of that manner, though without a
 * fill.
 */
import { FillPattern, LinePattern } from '../../toolkit/vocabulary/patterns'
import { BranchConnectionClass as Line, TopicShapeClass as Shape } from '../../toolkit/vocabulary/shapeIds'
import { MapStructureClass } from '../../toolkit/vocabulary/structureClasses'
import {
  bare,
  bold,
  filled,
  handDrawn,
  heavy,
  italic,
  medium,
  outlined,
  regular,
  type SkeletonForm,
  semibold,
  sharp,
  soft,
  uppercase,
} from './skeletonForm'

/**
 * All entries share this structure. None sets a mainStructure, so the expanded records name a
 * structure for the central topic alone.
 */
const { MapUnbalanced: structure } = MapStructureClass

/**
 * Each call builds new objects. The first of the two widths goes to the central topic and the
 * second to main topics: [9, 2] draws 9pt lines from the centre and 2pt lines after them, and
 * tapered is passed on to the map class. Values spread over a topic form, such as a hachure
 * fillPattern, win over the manner because makeSkeletonTheme spreads the form last. A branch
 * pattern reaches only the lines of the central topic; borders keep the line of the manner, which
 * is why the form with the seam sets its dashed borderLinePattern separately.
 */
export const mindMapSkeletons = (): readonly SkeletonForm[] => [
  // What new files look like.
  {
    id: '8f137afe-a0f3-4f25-b56a-cfd05993ef4b',
    structure,
    manner: soft,
    font: 'Lumenhand',
    branches: { line: Line.Curve, widths: [2, 1.5] },
    central: filled(Shape.RoundedRect, bold(30)),
    main: filled(Shape.RoundedRect, medium(18)),
    sub: bare(regular(14)),
  },
  // Every title on its branch.
  {
    id: '6e8a0060db4a430f98c8d89f66',
    structure,
    manner: soft,
    font: 'Lumenhand Rounded',
    branches: { line: Line.Bight, widths: [3, 2] },
    central: filled(Shape.EllipseRect, bold(26)),
    main: outlined(Shape.Underline, bold(18), 3),
    sub: outlined(Shape.Underline, regular(14), 2),
  },
  // A technical drawing.
  {
    id: '42c88f12129a77f5482a880df3',
    structure,
    manner: sharp,
    font: 'Lumenhand Mono, monospace',
    branches: { line: Line.Elbow, widths: [1, 1] },
    central: outlined(Shape.Rect, uppercase(bold(24)), 3),
    main: outlined(Shape.Rect, medium(16), 1),
    sub: bare(regular(13)),
  },
  // Bubbles on spokes.
  {
    id: 'bf289133ca1b566815eabb3698',
    structure,
    manner: soft,
    font: 'Montserrat',
    branches: { line: Line.Straight, widths: [2, 2] },
    central: filled(Shape.CircleCompact, bold(28)),
    main: filled(Shape.Ellipse, semibold(17)),
    sub: filled(Shape.EllipseRect, medium(13)),
  },
  // Boughs that grow out of a trunk.
  {
    id: 'e179c2ffb0b8dec4f09479329d',
    structure,
    manner: soft,
    font: 'Lumenhand Display',
    branches: { line: Line.Curve, widths: [9, 2], tapered: true },
    central: filled(Shape.Ellipse, heavy(28)),
    main: bare(bold(22)),
    sub: bare(regular(15)),
  },
  // A sketch with a felt pen.
  {
    id: '309bd0497a2b02cbc22488e492',
    structure,
    manner: handDrawn,
    font: 'Lumenhand Hand',
    branches: { line: Line.Curve, widths: [2, 2] },
    central: filled(Shape.RoundedRect, bold(32)),
    main: outlined(Shape.RoundedRect, bold(20), 2),
    sub: bare(regular(16)),
  },
  // Index cards.
  {
    id: '037bdacd906b00c163d38baac4',
    structure,
    manner: soft,
    font: 'Lumenhand semi-serif',
    branches: { line: Line.RoundedElbow, widths: [2, 2] },
    central: filled(Shape.RoundedRect, semibold(26)),
    main: outlined(Shape.Card, semibold(17), 2),
    sub: outlined(Shape.Card, regular(13), 1),
  },
  // A page of a fine magazine.
  {
    id: '83ce68ac-9249-45c3-a87a-75bfc760ae87',
    structure,
    manner: soft,
    font: 'Lumenhand Serif Title, serif',
    branches: { line: Line.Fold, widths: [2.5, 1.5] },
    central: bare(heavy(38)),
    main: bare(bold(21)),
    sub: bare(italic(regular(15))),
  },
  // Thick lines and pills, to be read from the last row.
  {
    id: '3c4e0184-6146-4311-bffe-fa518248a895',
    structure,
    manner: soft,
    font: 'Lumenhand Rounded',
    branches: { line: Line.RoundedFold, widths: [5, 3] },
    central: filled(Shape.EllipseRect, heavy(34)),
    main: filled(Shape.EllipseRect, bold(22)),
    sub: outlined(Shape.EllipseRect, semibold(15), 3),
  },
  // Crayons.
  {
    id: '9e7a72076c5b995963b13bdae4',
    structure,
    manner: handDrawn,
    font: 'Lumenhand Handwriting',
    branches: { line: Line.Curve, widths: [8, 2], tapered: true },
    central: filled(Shape.Cloud, bold(30)),
    main: { ...filled(Shape.Ellipse, bold(19)), fillPattern: FillPattern.HachureThin },
    sub: outlined(Shape.Underline, regular(16), 2),
  },
  // Notes in brackets.
  {
    id: 'eb688e2c7c6b16ac265c088302',
    structure,
    manner: handDrawn,
    font: 'Kalam',
    branches: { line: Line.Straight, widths: [1.5, 1.5] },
    central: outlined(Shape.CurlyBracket, bold(30), 3),
    main: outlined(Shape.RoundBracket, bold(18), 2),
    sub: bare(regular(15)),
  },
  // Patches with a seam.
  {
    id: 'bdc9e305d53995ffe2579809bc',
    structure,
    manner: handDrawn,
    font: 'Indie Flower',
    branches: { line: Line.RoundedElbow, widths: [2, 2], pattern: LinePattern.HandDrawnDash },
    central: filled(Shape.HorizontalHexagon, bold(30)),
    main: { ...filled(Shape.RoundedRect, bold(19)), fillPattern: FillPattern.CrossingThin },
    sub: { ...outlined(Shape.RoundedRect, regular(15), 1), borderLinePattern: LinePattern.HandDrawnDash },
  },
]
